#include "game/story/scenarios/sleep/sleep_settings.h"

#include "engine/audio/clip.h"
#include "engine/data/archive.h"

ENGINE_ASSET(story::SleepSettings);

namespace story {

void SleepViewPoint::Fields(engine::Archive& a) {
  a("name", name)("position", position)("rotation", rotation);
}

void SleepSettings::Fields(engine::Archive& a) {
  a("skipHours", skipHours)("cameraMoveDuration", cameraMoveDuration)("bedViewDuration", bedViewDuration);
  a("timeLapseDuration", timeLapseDuration)("timeLapseCurve", timeLapseCurve);
  a("timeLapseSettleShare", timeLapseSettleShare)("wakeDelay", wakeDelay)("wakeRoundMinutes",
                                                                          wakeRoundMinutes);
  a("windowSearchRadius", windowSearchRadius)("windowFill", windowFill)("windowPitch", windowPitch);
  a("outsideViews", outsideViews)("layingClip", layingClip)("snoreClip", snoreClip)("snoreVolume",
                                                                                    snoreVolume);
  a("zzzEffect", zzzEffect)("zzzLocalPosition", zzzLocalPosition)("zzzLocalRotation", zzzLocalRotation);
  a("clockTemplate", clockTemplate);
}

}  // namespace story
