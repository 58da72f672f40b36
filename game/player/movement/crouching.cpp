/*
 * Changes the height of the player's capsule between standing and crouching. Crouch() only picks a
 * target height and tells PlayerState and the OnCrouch listeners; the fixed update then takes the
 * capsule there step by step. The late update ends a held crouch once the key is up.
 */
#include "game/player/movement/crouching.h"

#include <utility>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/player/health/player_health.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/movement/collisions.h"
#include "game/player/movement/player_state.h"

namespace player {

void Crouching::OnCreated() { _playerController = &GetNode().Require<PlayerController>(); }
void Crouching::OnEnabled() { Crouch(false); }

void Crouching::OnStarted() {
  mechanicEnabled = true;
  _lastRefHeight = _ccInitialHeight = _refHeight = _targetHeight = _playerController->CCInitialHeight;
  _playerController->inputManager->onCrouchInputDown.Add(this, &Crouching::Toggle);
  _playerController->healthManager->OnDeath.Add(this, &Crouching::OnDeath);
  _playerController->healthManager->OnHeal.Add(this, &Crouching::OnHeal);
}

void Crouching::Crouch(bool crouch) {
  if (mechanicEnabled) {
    // Rising needs half the standing height plus the skin free above him: 1.8 / 2 + 0.05 = 0.95 m
    // for a capsule of 1.8 m. With the mechanic off nothing is checked here and he counts as
    // standing.
    float room = _ccInitialHeight / 2 + _playerController->characterController->skinWidth;
    if (_isCrouching && _playerController->collisions->aboveDistance < room) return;
  }
  bool was = std::exchange(_isCrouching, crouch && mechanicEnabled);
  _targetHeight = _isCrouching ? crouchHeight : _ccInitialHeight;
  _playerController->playerState->crouching = _isCrouching;
  if (was != _isCrouching) OnCrouch(_isCrouching);
}

void Crouching::OnFixedUpdate() { ManageCrouching(); }
void Crouching::OnLateUpdate() { CancelHoldCrouch(); }

void Crouching::ManageCrouching() {
  float share = engine::Clamp01(crouchingSpeed * engine::TheClock().FixedDeltaTime());
  // Each step closes a share of the gap that is left: from 1.8 to 1.1 with a share of 0.2, the
  // first step is -0.14, the next -0.112. Below a millimetre it jumps to the target, so that the
  // steps come to an end.
  _refHeight += (_targetHeight - _refHeight) * share;
  if (std::fabs(_targetHeight - _refHeight) < 1e-3f) _refHeight = _targetHeight;
  float growth = _refHeight - _lastRefHeight;
  if (growth == 0) return;
  engine::CharacterCapsule& capsule = *_playerController->characterController;
  // Where something is in the way he grows when it is gone.
  if (!capsule.SetHeight(capsule.Height() + growth)) {
    // Back to the height the capsule really has, so that the next fixed step tries again.
    _refHeight = _lastRefHeight;
    return;
  }
  _lastRefHeight = _refHeight;
  if (_playerController->collisions->isGrounded) {
    // The position is the capsule's middle, so half the growth keeps the feet on the floor.
    GetNode().SetPosition(GetNode().Position() + engine::Vec3::Up() * (growth / 2));
  }
}

void Crouching::CancelHoldCrouch() {
  if (_isCrouching && crouchMode == CrouchMode::Hold && !_playerController->inputManager->Crouch)
    Crouch(false);
}

}  // namespace player
