#include "game/story/scenarios/scenario_data.h"

#include "engine/data/archive.h"

ENGINE_ASSET(story::IntroStoryScenarioData);
ENGINE_ASSET(story::OutroStoryScenarioData);
ENGINE_ASSET(story::SleepSettings);

namespace story {

void IntroStoryScenarioData::Fields(engine::Archive& a) { a("StorylineTemplate", StorylineTemplate); }
void OutroStoryScenarioData::Fields(engine::Archive& a) {
  a("StorylineTemplate", StorylineTemplate)("FinalMission", FinalMission);
}
void SleepSettings::Fields(engine::Archive& a) {
  a("skipHours", skipHours)("cameraMoveDuration", cameraMoveDuration)("bedViewDuration", bedViewDuration)(
      "timeLapseDuration", timeLapseDuration)("timeLapseSettleShare", timeLapseSettleShare)(
      "wakeDelay", wakeDelay)("wakeRoundMinutes", wakeRoundMinutes)("windowSearchRadius", windowSearchRadius)(
      "windowFill", windowFill)("windowPitch", windowPitch)("layingClip", layingClip)("snoreClip", snoreClip)(
      "snoreVolume", snoreVolume)("zzzEffect", zzzEffect)("zzzLocalPosition", zzzLocalPosition)(
      "zzzLocalRotation", zzzLocalRotation)("clockTemplate", clockTemplate);
}

}  // namespace story
