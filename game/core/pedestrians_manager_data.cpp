/*
 * Registers two asset types, the stun values and the pedestrians' data that refers to them, and
 * lists their fields for the archive.
 */
#include "game/core/pedestrians_manager_data.h"

#include "engine/data/archive.h"
#include "game/core/catalogues.h"
#include "game/core/spawn_settings.h"

ENGINE_ASSET(core::PedestrianStunConfig);
ENGINE_ASSET(core::PedestriansManagerData);

namespace core {

void PedestrianStunConfig::Fields(engine::Archive& a) {
  // Each call returns something that can be called again, so the archive meets the fields in the
  // order written here.
  a("duration", duration)("fallTime", fallTime)("sitClip", sitClip)("sitPoseTime", sitPoseTime)(
      "sitSwayAmplitude", sitSwayAmplitude)("sitSwaySpeed", sitSwaySpeed)("getUpClip", getUpClip)(
      "getUpStartTime", getUpStartTime)("getUpEndTime", getUpEndTime)("getUpBlendTime", getUpBlendTime)(
      "returnBlendTime", returnBlendTime)("starsPrefab", starsPrefab)("starsHeight", starsHeight)(
      "ragdollStarsHeight", ragdollStarsHeight);
}
void PedestriansManagerData::Fields(engine::Archive& a) {
  a("charactersCatalog", charactersCatalog)("settings", settings)("stunConfig", stunConfig);
}

}  // namespace core
