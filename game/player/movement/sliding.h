/*
 * Declares the slide mechanic, which inherits its settings so that they can be changed on the
 * component itself.
 */
#pragma once

#include "engine/base/event.h"
#include "game/player/movement/player_controller.h"
#include "game/player/movement/player_settings.h"

namespace player {

// A crouch while running becomes a slide that gets slower.
class Sliding : public engine::Component, public SlideSettings {
 public:
  explicit Sliding(const SlideSettings& settings = {}) : SlideSettings(settings) {}

  engine::Event<> OnSlide;
  bool mechanicEnabled = true;

  void CheckForSlide();
  void CancelSlide();
  void EnableMovementMechanic(bool enabled) { mechanicEnabled = enabled; }

  void OnCreated() override;
  void OnStarted() override;
  void OnUpdate() override;
  int UpdateOrder() const override { return kRigMechanics; }

 private:
  PlayerController* _playerController = nullptr;
  // `_reset` is true once the default movement has been handed back.
  bool _slide = false, _reset = false;
  // `_slideDuration` is what is left of the inherited slideDuration; `_slideTimer` counts up to
  // timeBetweenSlides and stops there.
  float _slideDuration = 0, _slideTimer = 0;
  engine::Vec3 _slideDirection;
  int _mechanicIndex = 0;
};

}  // namespace player
