#pragma once

#include "game/player/movement/player_controller.h"
#include "game/player/movement/player_settings.h"

namespace player {

// Up walls of some layers, by pushing into them. A rig may do without it.
class Climbing : public engine::Component, public ClimbSettings {
 public:
  explicit Climbing(const ClimbSettings& settings = {}) : ClimbSettings(settings) {}

  engine::Event<> OnGrip;  // he has reached for the next one
  bool mechanicEnabled = true;
  bool canClimb = false;

  void EnableMovementMechanic(bool enabled) { mechanicEnabled = enabled; }
  void ResetClimbingVelocity();

  void OnCreated() override;
  void OnStarted() override;
  void OnUpdate() override;
  int UpdateOrder() const override { return kRigMechanics - 1; }  // it switches the others

 private:
  void SetClimbingMovementVector();
  void SetClimbingVelocity();
  void ManageMovementMechanics();
  void CheckForClimbing();
  void SetOthers(bool enabled);

  PlayerController* _playerController = nullptr;
  bool _climbing = false, _resetMechanics = false, _managedMechanics = false;
  engine::Vec3 _climbingMovement, _lastMoveDir;
  int _mechanicIndex = 0;
  float _sinceGrip = 0;  // metres
};

}  // namespace player
