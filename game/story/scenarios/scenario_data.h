#pragma once

#include "engine/content/asset.h"
#include "engine/math/vec.h"
#include "game/core/base/forward.h"

namespace story {

class IntroStoryScenarioData : public engine::Asset {
 public:
  core::TemplateReference StorylineTemplate;
  void Fields(engine::Archive& a) override;
};
class OutroStoryScenarioData : public engine::Asset {
 public:
  core::TemplateReference StorylineTemplate;
  engine::Asset* FinalMission = nullptr;  // the outro follows it
  void Fields(engine::Archive& a) override;
};

// Sleeping in a bed. Seconds, metres, degrees.
class SleepSettings : public engine::Asset {
 public:
  int skipHours = 8;
  float cameraMoveDuration = 1.2f;
  float bedViewDuration = 3;
  float timeLapseDuration = 6;
  float timeLapseSettleShare = 0.25f;  // of the time lapse
  float wakeDelay = 1;
  int wakeRoundMinutes = 30;
  float windowSearchRadius = 9;
  float windowFill = 0.9f;
  float windowPitch = 6;
  core::AnimationReference layingClip;
  core::SoundReference snoreClip;
  float snoreVolume = 0.8f;
  core::TemplateReference zzzEffect;
  engine::Vec3 zzzLocalPosition = {0, 0.01f, 0.31f};
  engine::Vec3 zzzLocalRotation = {25, 0, 0};
  core::TemplateReference clockTemplate;
  void Fields(engine::Archive& a) override;
};

}  // namespace story
