#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"

namespace player {

// Not built yet: hears nothing of the player but this.
class InputManager : public engine::Component {
 public:
  engine::Event<> toggleInventoryUI;
  void ToggleInventoryUI() { toggleInventoryUI(); }
};

}  // namespace player
