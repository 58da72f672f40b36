#pragma once

#include "engine/base/object.h"

namespace minigames {

// Not built yet: there are no jobs, so the player is always free.
class MiniGameMachine : public engine::Tracked {
 public:
  void Start() {}
};

}  // namespace minigames
