#include "game/player/input/tarvik_joystick_proxy.h"

#include "engine/scene/node.h"
#include "engine/ui/joystick.h"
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
  if (_inputManager) _inputManager->SetMoveInput(_joystick->Direction());
}

}  // namespace player
