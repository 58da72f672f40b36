#pragma once
// Small things that a kit car may have beside its controller.

#include <vector>

#include "engine/base/event.h"
#include "engine/scene/component.h"

namespace engine {
class AudioClip;
class AudioSource;
class GlowSprite;
}  // namespace engine

namespace vehicles {

// A switch that the horn flips.
class ExtraLights : public engine::Component {
 public:
  bool State = false;
  engine::Event<bool> OnStateChanged;
  void Toggle() { OnStateChanged(State = !State); }
};

// Kicks the car up and stands it upright.
class ResetCar : public engine::Component {
 public:
  static constexpr float ResettingDelay = 2;  // s from one time to the next
  void Restore();

 private:
  float _lastTime = 0;
};

// Flashes and wails while the extra lights beside it are on.
class PoliceLights : public engine::Component {
 public:
  float time = 20;  // steps of the pattern a second
  engine::Ref<engine::AudioSource> policeAudioSource;
  std::vector<engine::AudioClip*> policeAudioClips;  // one of them each time
  std::vector<engine::Ref<engine::GlowSprite>> RedLights, BlueLights;

  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override;

 private:
  void OnStateChanged(bool on);
  void Shine(bool red, bool blue) const;

  engine::Ref<ExtraLights> _extraLights;
  float _timer = 0;   // what is left of this step
  int _lightNum = 0;  // 1 to 12
};

}  // namespace vehicles
