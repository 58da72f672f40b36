/*
 * Turns the stick into a velocity and writes it to a slot of its own in the controller's sum. Each
 * update builds the move vector first, from the speed and the air velocity of the update before,
 * and only then works out both anew. On the ground the velocity follows a walkable slope; in the
 * air it keeps the last direction and bends towards the stick.
 */
#include "game/player/movement/default_movement.h"

#include "engine/scene/node.h"
#include "game/player/health/player_health.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/movement/collisions.h"
#include "game/player/movement/player_state.h"

namespace player {

using engine::Vec2;
using engine::Vec3;

void DefaultMovement::OnStarted() {
  _playerController = &GetNode().Require<PlayerController>();
  canRun = canDefaultMove = mechanicEnabled = true;
  _mechanicIndex = _playerController->TakeSlot();
  _playerController->collisions->OnLand.Add(this, &DefaultMovement::ResetLastMoveVector);
  _playerController->healthManager->OnDeath.Add(this, &DefaultMovement::OnDeath);
  _playerController->healthManager->OnHeal.Add(this, &DefaultMovement::OnHeal);
}

void DefaultMovement::OnUpdate() {
  SetMoveVector();
  ManagePlayerSpeed();
  SetStrafeVelocity();
}

void DefaultMovement::SetMoveVector() {
  Vec3& slot = _playerController->velocities[size_t(_mechanicIndex)];
  if (!mechanicEnabled) {
    // The controller adds up the slots in every update, so a velocity left here would push him on
    // after his death.
    _moveVector = _strafeMoveVector = slot = {};
    return;
  }
  Vec2 input = _playerController->inputManager->MoveInput();
  engine::Node& node = GetNode();
  moveDir = node.Right() * input.x + node.Forward() * input.y;
  const Collisions& ground = *_playerController->collisions;
  _moveVector = {};
  if (canDefaultMove) {
    // `moveDir` itself stays level: the slope would carry him up or down through the whole next jump.
    bool isWalkable = ground.slopeAngle <= _playerController->characterController->slopeLimit;
    _moveVector =
        Vec3::ProjectOnPlane(moveDir, isWalkable ? ground.slopeNormal : Vec3::Up()).Normalized() * speed;
  }
  if (!ground.isGrounded) _moveVector = _strafeMoveVector;
  slot = _moveVector;
}

void DefaultMovement::ManagePlayerSpeed() {
  Vec2 input = _playerController->inputManager->MoveInput();
  bool isGrounded = _playerController->collisions->isGrounded;
  if (input.SqrLength() < 1e-10f) {
    // On the ground this moves nothing, as the direction is zero. In the air the last direction
    // goes on at this speed.
    speed = walkSpeed;
  } else if (_playerController->playerState->crouching) {
    speed = isGrounded ? crouchSpeed : crouchStrafeSpeed;
  } else if (!isGrounded) {
    speed = strafeSpeed;
  } else {
    // Running needs the stick at least as far forward as sideways: {0, 0.5} gives half of
    // runSpeed, {1, 0} and {0, -1} give walkSpeed.
    bool walks = forceWalkSpeed || input.y < std::fabs(input.x);
    speed = input.Length() * (walks ? walkSpeed : runSpeed);
  }
}

// Takes effect in the next frame.
void DefaultMovement::SetStrafeVelocity() {
  if (_playerController->collisions->isGrounded) _lastMoveDir = moveDir;
  // With a strafeControl of 1, a stick held sideways turns a forward flight by about 6 degrees in
  // one update: {0.1, 0, 1}, then normalized.
  _lastMoveDir = (_lastMoveDir + moveDir * (strafeControl / 10)).Normalized();
  _strafeMoveVector = _lastMoveDir * speed;
}

}  // namespace player
