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
  if (!mechanicEnabled) {
    _gravityVector = slot = {};
  } else if (_playerController->collisions->isGrounded) {
    slot = {};
    // Only the arc of a jump goes on after touching a ledge. Else a bumpy way up would gather speed for the next fall.
    if (!_playerController->jumping->IsJumping()) _gravityVector = {};
  } else {
    _gravityVector += Vec3::Up() * (gravityForce * engine::TheClock().DeltaTime());
    slot = _gravityVector;
  }
}

}  // namespace player
