/*
 * Holds the switches of the jump and the vector of the leap under way, by which Gravity tells an
 * arc from a plain fall.
 */
#pragma once

#include "engine/base/event.h"
#include "game/player/movement/player_controller.h"
#include "game/player/movement/player_settings.h"

namespace player {

class Jumping : public engine::Component, public JumpSettings {
 public:
  explicit Jumping(const JumpSettings& settings = {}) : JumpSettings(settings) {}

  engine::Event<> OnJump;
  bool mechanicEnabled = true;
  engine::Vec3 jumpDirection = engine::Vec3::Up();
  bool forceJump = false;  // from anywhere

  void Jump();
  void ResetJumping();
  void SetMechanic(bool enabled) { mechanicEnabled = enabled; }
  bool IsJumping() const { return !(_jumpVector == engine::Vec3()); }  // until he lands

  void OnCreated() override;
  void OnStarted() override;

 private:
  void Leap();
  // A leap under way goes on: its vector stays in the slot until ResetJumping.
  void OnDeath() { mechanicEnabled = false; }
  void OnHeal() { mechanicEnabled = true; }

  PlayerController* _playerController = nullptr;
  int _mechanicIndex = 0, _airJumps = 0;
  engine::Vec3 _jumpVector;
  // Set by a leap from the ground or a forced one, not by an air jump.
  bool _jumped = false;
};

}  // namespace player
