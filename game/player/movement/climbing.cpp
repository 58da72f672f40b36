#include "game/player/movement/climbing.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/player/health/player_health.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/movement/collisions.h"
#include "game/player/movement/default_movement.h"
#include "game/player/movement/gravity.h"
#include "game/player/movement/jumping.h"
#include "game/player/movement/player_state.h"
#include "game/player/movement/sliding.h"
#include "game/player/movement/slope_sliding.h"

namespace player {

using engine::Vec2;
using engine::Vec3;

constexpr float kBetweenGrips = 0.8f;  // m

void Climbing::OnCreated() { _playerController = &GetNode().Require<PlayerController>(); }
void Climbing::OnStarted() {
  mechanicEnabled = canClimb = true;
  _playerController->collisions->OnLand.Add(this, &Climbing::ResetClimbingVelocity);
  _mechanicIndex = _playerController->TakeSlot();
}
void Climbing::ResetClimbingVelocity() { _playerController->velocities[size_t(_mechanicIndex)] = {}; }

// The look at the wall comes last: it counts from the next frame on.
void Climbing::OnUpdate() {
  if (!mechanicEnabled) {
    ResetClimbingVelocity();
    _climbing = false;
    return;
  }
  SetClimbingMovementVector();
  SetClimbingVelocity();
  ManageMovementMechanics();
  CheckForClimbing();
}

void Climbing::SetClimbingMovementVector() {
  if (!_climbing) return;
  Vec2 input = _playerController->inputManager->MoveInput();
  Vec3 right = GetNode().Right();
  Vec3 up = Vec3::Cross(right, _playerController->collisions->frontHit.normal);
  _climbingMovement = Vec3::ClampLength(right * input.x + up * input.y, 1) * climbingSpeed;
  _playerController->jumping->jumpDirection = Vec3::Up() - GetNode().Forward();
  _sinceGrip += _climbingMovement.Length() * engine::TheClock().DeltaTime();
  if (_sinceGrip < kBetweenGrips) return;
  _sinceGrip = 0;
  OnGrip();
}

void Climbing::SetClimbingVelocity() {
  _playerController->velocities[size_t(_mechanicIndex)] = _climbing ? _climbingMovement : Vec3();
}

void Climbing::ManageMovementMechanics() {
  Jumping& jumping = *_playerController->jumping;
  if (_climbing && !_managedMechanics) {
    _managedMechanics = true;
    _resetMechanics = false;
    SetOthers(false);
    jumping.ResetJumping();
    jumping.forceJump = true;
    _playerController->playerState->climbing = true;
  } else if (!_climbing && !_resetMechanics) {
    SetOthers(true);
    _playerController->playerState->climbing = false;
    _resetMechanics = true;
    _managedMechanics = false;
    jumping.jumpDirection = Vec3::Up();
    jumping.forceJump = false;
  }
}

void Climbing::SetOthers(bool enabled) {
  // The dead don't walk on.
  _playerController->defaultMovement->mechanicEnabled =
      enabled && _playerController->healthManager->Health() > 0;
  _playerController->slopeSliding->mechanicEnabled = enabled;
  _playerController->gravity->mechanicEnabled = enabled;
  _playerController->sliding->mechanicEnabled = enabled;
}

void Climbing::CheckForClimbing() {
  _climbing = false;
  const Collisions& around = *_playerController->collisions;
  if (!around.frontCollision || !climbingLayerMask.Contains(around.frontHit.layer) || !canClimb ||
      _playerController->playerState->crouching) {
    return;
  }
  Vec2 input = _playerController->inputManager->MoveInput();
  Vec3 push = GetNode().Right() * input.x + GetNode().Forward() * input.y;
  if (push.SqrLength() < 1e-10f) push = _lastMoveDir;
  _lastMoveDir = push;
  _climbing = Vec3::Angle(push, around.frontHit.normal) > 90;
}

}  // namespace player
