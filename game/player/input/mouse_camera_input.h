#pragma once

#include "engine/scene/component.h"
#include "game/player/movement/player_controller.h"

namespace player {

// The mouse of those who have one: a click into the game captures it for looking around, the inventory sets it free, and so
// does a pause until it ends. On a node below its input manager.
class MouseCameraInput : public engine::Component {
 public:
  void ToggleLockCursor() { SetCursorLocked(!_cursorLocked); }
  void SetCursorLocked(bool locked);
  // Also while it is only lent to a screen.
  bool HoldsMouse() const { return _cursorLocked || _locksAgain; }

  void OnCreated() override;
  void OnDisabled() override;
  void OnUpdate() override;
  // The look of this frame passes through TouchSwipeInput: a captured mouse is a finger on the right half.
  int UpdateOrder() const override { return kRigInput - 1; }

 private:
  engine::Ref<InputManager> _inputManager;
  bool _cursorLocked = false;
  bool _locksAgain = false;  // once the pause, the ride or the scene ends
  float _screenTime = -1;    // unscaled: when a screen had the mouse last
};

}  // namespace player
