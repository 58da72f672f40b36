#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/forward.h"

namespace scene {

class DamageHandler;

// Not built yet: the root of the gameplay scene. There is none, so Instance stays null.
class GamePlayHandler : public engine::Component {
 public:
  static inline GamePlayHandler* Instance = nullptr;
  ::scene::DamageHandler* DamageHandler = nullptr;
  ::state::EventMachine* EventMachine = nullptr;
  engine::Event<bool> OnApplicationFocusEvent;
};

}  // namespace scene
