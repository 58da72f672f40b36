/*
 * Keeps the wish to crouch apart from the capsule's real height: `_isCrouching` flips at once,
 * while the height follows over the next fixed steps.
 */
#pragma once

#include "engine/base/event.h"
#include "game/player/movement/player_controller.h"
#include "game/player/movement/player_settings.h"

namespace player {

class HealthManager;

// Makes the capsule lower and taller, feet in place.
class Crouching : public engine::Component, public CrouchSettings {
 public:
  explicit Crouching(const CrouchSettings& settings = {}) : CrouchSettings(settings) {}

  bool mechanicEnabled = false;
  engine::Event<bool> OnCrouch;  // he went down, or stood up

  // Standing up under something is refused.
  void Crouch(bool crouch);
  bool IsCrouching() const { return _isCrouching; }
  void SetMechanic(bool enabled) { mechanicEnabled = enabled; }
  void EnableMovementMechanic(bool enabled) { mechanicEnabled = enabled; }

  void OnCreated() override;
  void OnEnabled() override;
  void OnStarted() override;
  void OnFixedUpdate() override;
  void OnLateUpdate() override;

 private:
  // The key event also arrives while the component is inactive, hence the check.
  void Toggle() {
    if (IsActive()) Crouch(!_isCrouching);
  }
  void ManageCrouching();
  void CancelHoldCrouch();
  void OnDeath() { mechanicEnabled = false; }
  void OnHeal() { mechanicEnabled = true; }

  PlayerController* _playerController = nullptr;
  // `_lastRefHeight` is what the capsule last accepted. `_refHeight` is a step ahead of it only
  // until SetHeight has agreed or refused.
  float _targetHeight = 0, _refHeight = 0, _lastRefHeight = 0, _ccInitialHeight = 0;
  bool _isCrouching = false;
};

}  // namespace player
