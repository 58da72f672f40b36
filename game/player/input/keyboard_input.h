#pragma once

#include "engine/scene/component.h"
#include "game/player/movement/player_controller.h"

namespace player {

// Whether keys and sticks move him: no window lies over the game, and none has him stand still.
bool IsMovedByKeys();

// Keys and the buttons of a gamepad (content/input/keys.json). On a node below its input manager.
class KeyboardInput : public engine::Component {
 public:
  void OnCreated() override;
  void OnUpdate() override;
  // Before the joystick on the screen, which has the last word on where he walks: the keys move it too.
  int UpdateOrder() const override { return kRigInput - 2; }

 private:
  InputManager* _inputManager = nullptr;
};

}  // namespace player
