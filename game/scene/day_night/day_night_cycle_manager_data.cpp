/*
 * Lists the fields of the day's settings for the archive, struct by struct, so that a whole look
 * is handled through the Fields of its parts.
 */
#include "game/scene/day_night/day_night_cycle_manager_data.h"

#include "engine/data/archive.h"
#include "game/core/time/worker_settings.h"

ENGINE_ASSET(scene::DayNightCycleManagerData);

namespace scene {

// The quoted names tie members to their entries in the data; a changed string no longer matches
// data written under the old one.
void SkyboxParameters::Fields(engine::Archive& a) { a("dayTime", dayTime)("angle", angle); }
void EnvironmentLight::Fields(engine::Archive& a) {
  a("color", color)("intensity", intensity)("shadowStrength", shadowStrength)("shadowsType", shadowsType);
}
void EnvironmentVolume::Fields(engine::Archive& a) { a("exposure", exposure)("contrast", contrast); }
void EnvironmentParameters::Fields(engine::Archive& a) {
  // One look holds three lights of the same type, told apart only by these names.
  a("dayPeriod", dayPeriod)("startPercent", startPercent)("skyboxParameters", skyboxParameters)(
      "mainLight", mainLight)("backLight", backLight)("environmentLight", environmentLight)("volume", volume);
}
void DayNightCycleManagerData::Fields(engine::Archive& a) {
  a("cycleWorker", cycleWorker)("dayDuration", dayDuration)("transitionSpeed", transitionSpeed)(
      "dayParameters", dayParameters)("eveningParameters", eveningParameters)("nightParameters",
                                                                              nightParameters);
}

}  // namespace scene
