#pragma once
// The big shows of the effects screen. Times are seconds of game time, angles degrees.

#include <functional>
#include <vector>

#include "engine/ui/make.h"
#include "game/core/base/forward.h"
#include "game/ui/effects/screen_effect.h"

namespace ui {

struct RibbonColors;

// Red and blue light over the whole picture, as the police take up the chase.
class WantedAlarm : public ScreenEffect {
 public:
  static engine::make::Element Make();
  float wantedEffectStartDelay = 0, wantedEffectAlphaDuration = 0.25f, wantedEffectAlphaDelay = 0.05f;
  float wantedEffectStartAngle = 90, wantedEffectFinishAngle = 270;
  int wantedEffectRepeatCount = 2;
  float wantedEffectMaxAlpha = 0.3f;

  void Play() { Begin(Show()); }

 private:
  engine::Routine Show();
};

// The player got away.
class VanishedBanner : public ScreenEffect {
 public:
  static constexpr float VanishedRightPositionMultiplier = 1.2f;
  static engine::make::Element Make();
  // From the middle of the upper edge: where the stars were, so that road, toasts and a job's card stay free.
  engine::Vec2 vanishedStartPosition{1800, -88};
  float vanishedInDuration = 0.5f, vanishedHoldDuration = 2, vanishedOutDuration = 0.4f;
  float vanishedShakeDuration = 0.8f, vanishedShakeIntensity = 6;  // units
  float vanishedMinRotation = -1, vanishedMaxRotation = 1.5f, vanishedRotationDuration = 3;
  float vanishedGradientRotationDuration = 3;

  void Play() { Begin(Show()); }

 private:
  engine::Routine Show();
};

// He was arrested or killed.
class FailureBanner : public ScreenEffect {
 public:
  enum class Kind { Busted, Killed };
  static constexpr float BustedOnCompleteTimerMultiplier = 0.7f;
  static engine::make::Element Make();
  engine::Vec2 bustedStartPosition{0, 900};
  float bustedInDuration = 1, bustedHoldDuration = 3, bustedOutDuration = 0.5f;
  float bustedMinRotation = -2, bustedMaxRotation = 2, bustedRotationDuration = 2;
  float bustedGradientRotationDuration = 3;

  // `onComplete` comes while the banner is still held, so that the wipe closes over it.
  void Play(Kind kind, std::function<void()> onComplete);

 private:
  engine::Routine Show();
};

// The game was saved: a small tick on the corner of the map.
class SavedMarker : public ScreenEffect {
 public:
  static engine::make::Element Make();
  engine::Vec2 savedEffectStartPosition{-100, -272}, savedEffectFinishPosition{268, -272};
  float savedEffectInDuration = 0.25f, savedEffectHoldDuration = 2, savedEffectOutDuration = 0.2f;
  float savedEffectMinRotation = -3, savedEffectMaxRotation = 3, savedEffectRotationDuration = 1;
  float savedEffectMinCheckSize = 0.3f, savedEffectMaxCheckSize = 1, savedEffectCheckSizingDuration = 1;

  void Play() { Begin(Show()); }

 private:
  engine::Routine Show();
};

// The face of somebody whom he has hurt peeks in from an edge of the screen.
class MemePicture : public ScreenEffect {
 public:
  struct MemeEffectPosition {
    engine::Place Edge;
    engine::Vec2 InPosition, OutPosition;
    bool IsVerticalAxis = false;  // of the random offset; it slides along the other one
    float MinAxisOffset = 0, MaxAxisOffset = 0;
  };
  static engine::make::Element Make();
  float memeEffectInDuration = 0.5f, memeHoldDuration = 2, memeEffectOutDuration = 0.4f;
  // Between the controls of both thumbs, beside the vehicle's dials.
  std::vector<MemeEffectPosition> memePositions = {
      {engine::Place::Bottom, {-235, -16}, {0, -360}, false, -4, 4},
      {engine::Place::Bottom, {235, -16}, {0, -360}, false, -4, 4}};

  // Dropped while another one shows.
  void Play(const core::SpriteReference& picture);

 private:
  engine::Routine Show();
};

}  // namespace ui
