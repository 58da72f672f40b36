/*
 * Passes keys and sticks on to the input manager: movement as a value in every frame, the other
 * actions as a press and a release. A press counts only while time runs and he may be moved, a
 * release counts at any time, so nothing stays held when a window opens in between.
 */
#include "game/player/input/keyboard_input.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/node.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/windows/yes_no_dialog.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace player {

bool IsMovedByKeys() {
  const auto* game = scene::GamePlayHandler::Instance;
  // Without a game or a player handler he does not count as standing still.
  const bool standsStill = game && game->PlayerHandler && game->PlayerHandler->IsPaused();
  return !standsStill && !core::YesNoDialog::IsOpen() && !core::IsGameCovered();
}

void KeyboardInput::OnCreated() { _inputManager = GetNode().GetInParents<InputManager>(); }

void KeyboardInput::OnUpdate() {
  const engine::Input& keys = engine::TheInput();
  engine::Vec2 move(keys.Axis("Horizontal"), keys.Axis("Vertical"));
  // Zero is written as well, so he stops when a window opens over held keys.
  if (move != engine::Vec2() && !IsMovedByKeys()) move = {};
  // Two keys at once give (1, 1), which is 1.41 long and becomes (0.71, 0.71), so he is no faster
  // diagonally. A stick pushed halfway keeps its 0.5.
  _inputManager->SetMoveInput(move.Length() > 1 ? move.Normalized() : move);

  auto key = [&](const char* action, void (InputManager::*down)(), void (InputManager::*up)()) {
    if (keys.WentDown(action) && engine::TheClock().TimeScale() != 0 && IsMovedByKeys())
      (_inputManager->*down)();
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
