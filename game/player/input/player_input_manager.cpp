/*
 * Holds the parts of the input that need more than a flag: the timing of a throw, and letting go
 * of everything at once.
 */
#include "game/player/input/player_input_manager.h"

#include "engine/app/application.h"
#include "engine/base/clock.h"
#include "engine/engine.h"

namespace player {

void InputManager::OnCreated() {
  engine::TheApplication().OnFocus.Add(this, &InputManager::OnFocusOrPause);
  engine::TheApplication().OnPause.Add(this, &InputManager::OnFocusOrPause);
}

void InputManager::ThrowBodyInputDown() {
  _throwDownStartTime = engine::TheClock().Time();
  Set(onThrowInputDown, ThrowBody, true);
}
void InputManager::ThrowBodyInputUp() {
  // Measured before the event, so a listener to the release already reads the new duration.
  _throwDownDuration = engine::TheClock().Time() - _throwDownStartTime;
  Set(onThrowInputUp, ThrowBody, false);
}

void InputManager::ResetInput() {
  TriggerPhone = Jump = Crouch = Interact = ThrowBody = Fire = Aim = Reload = EnterVehicle = false;
  CameraInput = _movementInput = {};
  // Here the flags change first, so listeners find everything free. The events for a release are
  // not raised, and the inversion of the movement stays.
  onResetInput();
}

}  // namespace player
