#pragma once

#include "engine/scene/component.h"
#include "game/player/movement/player_controller.h"

namespace engine {
class Joystick;
}

namespace player {

// Walks by the joystick on the same node.
class TarvikJoystickProxy : public engine::Component {
 public:
  void Init(InputManager& inputManager);
  void AddListeners();
  void RemoveListeners();
  void OnResetInput();

  void OnEnabled() override { OnResetInput(); }
  void OnDisabled() override { OnResetInput(); }
  void OnUpdate() override;
  int UpdateOrder() const override { return kRigInput; }

 private:
  engine::Ref<InputManager> _inputManager;
  engine::Joystick* _joystick = nullptr;
};

}  // namespace player
