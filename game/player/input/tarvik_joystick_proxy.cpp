#include "game/player/input/tarvik_joystick_proxy.h"

#include "engine/scene/node.h"
#include "engine/ui/joystick.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/player/input/player_input_manager.h"

namespace player {

void TarvikJoystickProxy::Init(InputManager& inputManager) {
  _inputManager = inputManager;
  _joystick = &GetNode().Require<engine::Joystick>();
}
void TarvikJoystickProxy::AddListeners() {
  if (_inputManager) _inputManager->onResetInput.Add(this, &TarvikJoystickProxy::OnResetInput);
}
void TarvikJoystickProxy::RemoveListeners() {
  if (_inputManager) _inputManager->onResetInput.Remove(this, &TarvikJoystickProxy::OnResetInput);
}

void TarvikJoystickProxy::OnResetInput() {
  if (!_inputManager) return;
  _joystick->Recentre();
  _inputManager->SetMoveInput({});
}
void TarvikJoystickProxy::OnUpdate() {
  if (!_inputManager) return;
  // The keys move the stick too, but not behind a window.
  engine::Vec2 way = _joystick->Direction();
  if (way != engine::Vec2() && !_joystick->IsHeld() && core::IsGameCovered()) way = {};
  _inputManager->SetMoveInput(way);
}

}  // namespace player
