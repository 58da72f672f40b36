#pragma once
// Walking and running, and a little steering in the air.

#include "game/player/movement/player_controller.h"
#include "game/player/movement/player_settings.h"

namespace player {

class DefaultMovement : public engine::Component, public WalkingSettings {
 public:
  explicit DefaultMovement(const WalkingSettings& settings = {}) : WalkingSettings(settings) {}

  bool mechanicEnabled = false;
  float speed = 0;              // m/s, chosen this frame
  bool forceWalkSpeed = false;  // by aiming
  bool canRun = false;          // written by aiming; it changes nothing
  bool canDefaultMove = false;  // off: the input does not move him on the ground
  engine::Vec3 moveDir;         // where the input points

  void SetMechanic(bool enabled) { mechanicEnabled = enabled; }
  void ResetLastMoveVector() { _lastMoveDir = {}; }

  void OnStarted() override;
  void OnUpdate() override;
  int UpdateOrder() const override { return kRigMechanics; }

 private:
  void SetMoveVector();
  void ManagePlayerSpeed();
  void SetStrafeVelocity();
  void OnDeath() { mechanicEnabled = false; }
  void OnHeal() { mechanicEnabled = true; }

  PlayerController* _playerController = nullptr;
  engine::Vec3 _moveVector, _strafeMoveVector, _lastMoveDir;
  int _mechanicIndex = 0;
};

}  // namespace player
