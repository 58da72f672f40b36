#pragma once

#include "engine/base/event.h"
#include "engine/math/vec.h"
#include "engine/scene/component.h"

namespace engine {
class Joystick;
}

namespace player {

// Tells every frame where a joystick points, and once more when the thumb leaves it: then the keys steer. Whenever the
// game stops or somebody looks away it lets go.
class JoystickEventProxy : public engine::Component {
 public:
  engine::Ref<engine::Joystick> joystick;
  engine::Event<engine::Vec2> onHandleDirection;

  void ResetInput() { onHandleDirection({}); }

  void OnCreated() override;
  void OnEnabled() override { ResetInput(); }
  void OnDisabled() override { ResetInput(); }
  void OnUpdate() override;

 private:
  void OnFocusOrPause(bool) { ResetInput(); }
  bool _wasHeld = false;
};

}  // namespace player
