#include "game/player/input/mouse_camera_input.h"

#include <utility>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/node.h"
#include "engine/ui/box.h"
#include "engine/ui/joystick.h"
#include "engine/ui/ui.h"
#include "game/core/screens/frees_cursor.h"
#include "game/player/camera/camera_ray_cast.h"
#include "game/player/camera/player_walking_camera.h"
#include "game/player/i_clickable.h"
#include "game/player/input/player_input_manager.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace player {

namespace {

// A list may close just before he clicks into it, and a double click goes on after the first has closed it.
constexpr float kMeantForScreen = 0.4f;  // seconds

bool ClicksIntoGame(const engine::Touch& touch) {
  constexpr float kSlip = 12;  // pixels: whoever drags the stick walks by it
  engine::Ui& ui = engine::TheUi();
  if (touch.phase == engine::TouchPhase::Began) return !ui.IsOver(touch.id);
  if (touch.phase != engine::TouchPhase::Ended || (touch.position - touch.start).Length() > kSlip)
    return false;
  engine::Box* box = ui.BoxAt(touch.position);
  return box && box->GetNode().GetInParents<engine::Joystick>();  // its area is as large as a thumb's reach
}

bool ClicksThing() {
  const auto* game = scene::GamePlayHandler::Instance;
  const CameraRayCast* look =
      game && game->PlayerWalkingCamera ? game->PlayerWalkingCamera->CameraRayCast() : nullptr;
  engine::Node* seen = look && !look->IsResting() ? look->ActiveInteractiveObj() : nullptr;
  auto* thing = seen ? seen->GetComponent<IClickable>() : nullptr;
  if (thing) thing->Click();
  return thing;
}

}  // namespace

void MouseCameraInput::OnCreated() {
  _inputManager = GetNode().GetInParents<InputManager>();
  _inputManager->toggleInventoryUI.Add(this, &MouseCameraInput::ToggleLockCursor);
}

void MouseCameraInput::SetCursorLocked(bool locked) {
  if (locked == _cursorLocked) return;
  _cursorLocked = locked;
  engine::TheInput().SetMouseCaptured(locked);
}

void MouseCameraInput::OnDisabled() {
  _locksAgain |= _cursorLocked;
  SetCursorLocked(false);
  if (!_inputManager) return;
  // It would not hear of a button that goes up meanwhile, and his gun would fire by itself afterwards.
  if (_inputManager->Aim) _inputManager->ADSInputUp();
  if (_inputManager->Fire) _inputManager->FireInputUp();
}

void MouseCameraInput::OnUpdate() {
  const engine::Input& input = engine::TheInput();
  bool pointsAtScreen = engine::TheClock().TimeScale() == 0 || core::FreesCursor::IsWanted();
  const float now = engine::TheClock().UnscaledTime();
  if (pointsAtScreen) {
    _screenTime = now;
    _locksAgain |= _cursorLocked;
    SetCursorLocked(false);
  } else if (std::exchange(_locksAgain, false)) {
    SetCursorLocked(true);
  } else if (_cursorLocked && !input.IsMouseCaptured()) {
    SetCursorLocked(false);
  }
  // A gamepad has triggers of its own, wherever the mouse is.
  const bool hasTrigger = _cursorLocked || input.Device() == engine::InputDevice::Gamepad;
  if (hasTrigger && now - _screenTime > kMeantForScreen) {
    if (input.WentDown("Aim")) _inputManager->ADSInputDown();
    if (input.WentDown("Fire") && !ClicksThing()) _inputManager->FireInputDown();
  }
  if (_cursorLocked) {
    if (input.WentDown("Inventory")) _inputManager->ToggleInventoryUI();
  } else if (!pointsAtScreen) {
    for (const engine::Touch& touch : input.Touches()) {
      if (touch.isMouse && ClicksIntoGame(touch)) SetCursorLocked(true);
    }
  }
  // Also while a screen covers the game: what was held is let go.
  if (input.WentUp("Aim") && _inputManager->Aim) _inputManager->ADSInputUp();
  if (input.WentUp("Fire") && _inputManager->Fire) _inputManager->FireInputUp();
}

}  // namespace player
