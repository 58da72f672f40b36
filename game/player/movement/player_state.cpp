/*
 * Sorts what the body does into idle, walking, running or in the air, once a frame after the
 * controller has moved the capsule. Sliding, climbing and slope sliding are set from outside and
 * go before these four.
 */
#include "game/player/movement/player_state.h"

#include "engine/scene/node.h"
#include "game/player/movement/collisions.h"
#include "game/player/movement/default_movement.h"

namespace player {

void PlayerState::OnCreated() { _playerController = &GetNode().Require<PlayerController>(); }

void PlayerState::OnUpdate() {
  if (sliding || climbing || slopeSliding) {
    idle = walking = running = inAir = false;
    return;
  }
  bool isGrounded = _playerController->collisions->isGrounded;
  // Up to half a metre a second he counts as standing.
  float speed = std::nearbyint(_playerController->playerVelocity.Flat().Length());
  // The speed is a whole number by now: 0.4 became 0 and 0.6 became 1.
  if (isGrounded && speed > MinimumSpeed) {
    idle = inAir = false;
    const DefaultMovement& movement = *_playerController->defaultMovement;
    running = movement.speed > movement.walkSpeed;
    walking = !running;
    return;
  }
  walking = running = false;
  idle = isGrounded;
  inAir = !isGrounded;
}

}  // namespace player
