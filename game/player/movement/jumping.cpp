/*
 * Puts a steady velocity along `jumpDirection` into the player's jump slot, from the leap until he
 * lands. The arc comes from Gravity's slot, which grows downwards beside it: 7 m/s up against 20
 * m/s² tops out after 0.35 s at 1.225 m. Landing and teleports go through ResetJumping, which
 * empties the slot and refills the air jumps.
 */
#include "game/player/movement/jumping.h"

#include "engine/scene/node.h"
#include "game/player/health/player_health.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/movement/collisions.h"
#include "game/player/movement/gravity.h"
#include "game/player/movement/player_state.h"

namespace player {

void Jumping::OnCreated() { _playerController = &GetNode().Require<PlayerController>(); }

void Jumping::OnStarted() {
  jumpDirection = engine::Vec3::Up();
  mechanicEnabled = true;
  _playerController->inputManager->onJumpInputDown.Add(this, &Jumping::Jump);
  _mechanicIndex = _playerController->TakeSlot();
  _airJumps = airJumps;
  _playerController->collisions->OnLand.Add(this, &Jumping::ResetJumping);
  _playerController->healthManager->OnDeath.Add(this, &Jumping::OnDeath);
  _playerController->healthManager->OnHeal.Add(this, &Jumping::OnHeal);
}

void Jumping::Jump() {
  if (!IsActive()) return;  // the keys reach him also while he is thrown through the air
  if (!mechanicEnabled) {
    _playerController->velocities[size_t(_mechanicIndex)] = _jumpVector;
    return;
  }
  if (_playerController->playerState->crouching && !jumpWhileCrouching) return;
  const Collisions& around = *_playerController->collisions;
  float room = _playerController->CCInitialHeight / 2 + _playerController->characterController->skinWidth;
  bool hasRoom = around.aboveDistance >= room;
  // Just past an edge he may still jump, but not after a leap of his own, or a quick second press
  // would count as one from the ground.
  bool isOnGround = around.isGrounded || (!_jumped && coyoteTime >= around.FallingTime());
  if (forceJump || (hasRoom && isOnGround)) {
    _jumped = true;
    Leap();
  } else if (hasRoom && _airJumps >= 1) {
    // The fall so far is dropped, or it would eat up the new leap.
    _playerController->gravity->ResetGravity();
    --_airJumps;
    Leap();
  }
}

void Jumping::Leap() {
  _jumpVector = jumpDirection * jumpVelocity;
  _playerController->velocities[size_t(_mechanicIndex)] = _jumpVector;
  OnJump();
}

void Jumping::ResetJumping() {
  _jumped = false;
  _jumpVector = {};
  _airJumps = airJumps;
  _playerController->velocities[size_t(_mechanicIndex)] = {};
}

}  // namespace player
