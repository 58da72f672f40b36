#pragma once

#include "engine/input/input.h"
#include "engine/scene/component.h"
#include "game/player/movement/player_controller.h"

namespace player {

// Looks around by a finger that came down on the right half of the screen, beside all buttons, or by a gamepad's
// right stick. On a node below its input manager.
class TouchSwipeInput : public engine::Component {
 public:
  void OnResetInput();

  void OnCreated() override;
  void OnEnabled() override { OnResetInput(); }
  void OnDisabled() override { OnResetInput(); }
  void OnUpdate() override;
  int UpdateOrder() const override { return kRigInput; }

 private:
  void GetTouchInput();
  engine::Vec2 StickInput() const;

  InputManager* _inputManager = nullptr;
  engine::Vec2 _input;
  engine::Touch _myTouch;
  int _cameraControlAreaTouchId = -1;
};

}  // namespace player
