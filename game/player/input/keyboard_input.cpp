#include "game/player/input/keyboard_input.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/node.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/windows/yes_no_dialog.h"
#include "game/player/input/player_input_manager.h"

namespace player {

void KeyboardInput::OnCreated() { _inputManager = GetNode().GetInParents<InputManager>(); }

void KeyboardInput::OnUpdate() {
  const engine::Input& keys = engine::TheInput();
  bool isAsked = core::YesNoDialog::IsOpen();
  engine::Vec2 move = isAsked ? engine::Vec2() : engine::Vec2(keys.Axis("Horizontal"), keys.Axis("Vertical"));
  _inputManager->SetMoveInput(move.Length() > 1 ? move.Normalized() : move);

  // A screen covers the game and has the keys.
  bool isPaused = isAsked || engine::TheClock().TimeScale() == 0;
  auto key = [&](const char* action, void (InputManager::*down)(), void (InputManager::*up)()) {
    if (keys.WentDown(action) && !isPaused && !core::IsGameCovered()) (_inputManager->*down)();
    if (keys.WentUp(action)) (_inputManager->*up)();
  };
  key("Jump", &InputManager::JumpInputDown, &InputManager::JumpInputUp);
  key("Crouch", &InputManager::CrouchInputDown, &InputManager::CrouchInputUp);
  key("Reload", &InputManager::ReloadInputDown, &InputManager::ReloadInputUp);
  key("EnterVehicle", &InputManager::EnterVehicleInputDown, &InputManager::EnterVehicleInputUp);
  key("Throw", &InputManager::ThrowBodyInputDown, &InputManager::ThrowBodyInputUp);
  key("Phone", &InputManager::TriggerPhoneDown, &InputManager::TriggerPhoneUp);
}

}  // namespace player
