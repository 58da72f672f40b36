#include "game/player/movement/gravity.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/player/movement/collisions.h"
#include "game/player/movement/jumping.h"

namespace player {

using engine::Vec3;

void Gravity::OnCreated() { _playerController = &GetNode().Require<PlayerController>(); }

void Gravity::OnStarted() {
  _mechanicVectorIndex = _playerController->TakeSlot();
  _playerController->collisions->OnLand.Add(this, &Gravity::OnLandResetGravity);
}

void Gravity::OnLandResetGravity() {
  _gravityVector = {};
  _playerController->velocities[size_t(_mechanicVectorIndex)] = {};
}

void Gravity::OnUpdate() {
  Vec3& slot = _playerController->velocities[size_t(_mechanicVectorIndex)];
  // On his way up from a jump he still counts as standing for a frame or some, the more the shorter they are.
  const Jumping& jumping = *_playerController->jumping;
  const bool rises = jumping.IsJumping() && jumping.jumpVelocity + _gravityVector.y > 0;
  if (!mechanicEnabled) {
    _gravityVector = slot = {};
  } else if (_playerController->collisions->isGrounded && !rises) {
    slot = {};
    // Only the arc of a jump goes on after touching a ledge. Else a bumpy way up would gather speed for the next fall.
    if (!_playerController->jumping->IsJumping()) _gravityVector = {};
  } else {
    const Vec3 gain = Vec3::Up() * (gravityForce * engine::TheClock().DeltaTime());
    slot = _gravityVector + gain / 2;  // the frame's mean speed, so that a jump is as high at any frame rate
    _gravityVector += gain;
  }
}

}  // namespace player
