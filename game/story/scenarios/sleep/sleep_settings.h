#pragma once
// Sleeping in a bed. Seconds of real time, metres, degrees.

#include <vector>

#include "engine/anim/curve.h"
#include "engine/content/content.h"
#include "engine/math/vec.h"
#include "game/npc/model/person_animator.h"

namespace engine {
class AudioClip;
}

namespace story {

struct SleepViewPoint {
  std::string name;
  engine::Vec3 position, rotation;
  engine::Quat Rotation() const { return engine::Quat::FromEuler(rotation); }
  void Fields(engine::Archive& a);
};

class SleepSettings : public engine::Asset {
 public:
  int skipHours = 8;
  float cameraMoveDuration = 1.2f;
  float bedViewDuration = 3;
  float timeLapseDuration = 6;
  engine::Curve timeLapseCurve{std::vector<engine::Curve::Key>{{0, 0, 2.5f, 2.5f, true}, {1, 1, 0, 0, true}}};
  float timeLapseSettleShare =
      0.25f;  // of the time lapse: at its end the sky settles on the look he wakes to
  float wakeDelay = 1;
  int wakeRoundMinutes = 30;

  float windowSearchRadius = 9;
  float windowFill = 0.9f;  // share of the picture's height
  float windowPitch = 6;
  std::vector<SleepViewPoint> outsideViews;  // for beds without a window

  npc::Loop layingClip = npc::Loop::Lying;
  const engine::AudioClip* snoreClip = nullptr;
  float snoreVolume = 0.8f;
  engine::Template* zzzEffect = nullptr;
  engine::Vec3 zzzLocalPosition = {0, 0.01f, 0.31f};  // from his head
  engine::Vec3 zzzLocalRotation = {25, 0, 0};
  engine::Template* clockTemplate = nullptr;  // without one nobody sleeps

  float EvaluateTimeLapse(float t) const {
    return timeLapseCurve.Keys().size() < 2 ? t : engine::Clamp01(timeLapseCurve(t));
  }
  engine::Quat ZzzLocalRotation() const { return engine::Quat::FromEuler(zzzLocalRotation); }
  void Fields(engine::Archive& a) override;
};

}  // namespace story
