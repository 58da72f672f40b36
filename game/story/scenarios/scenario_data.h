#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace story {

class AbstractMissionData;
class Storyline;

// A cinematic is over so many seconds before the end of its timeline.
constexpr float kStorylineEndMargin = 0.3f;

class IntroStoryScenarioData : public engine::Asset {
 public:
  Storyline* StorylineTemplate = nullptr;
  void Fields(engine::Archive& a) override;
};

class OutroStoryScenarioData : public engine::Asset {
 public:
  Storyline* StorylineTemplate = nullptr;
  AbstractMissionData* FinalMission = nullptr;  // the outro follows it
  int Hour = 22;  // the clock is put forward to it: lanterns and fireworks need the night
  void Fields(engine::Archive& a) override;
};

}  // namespace story
