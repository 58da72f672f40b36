#pragma once

#include "game/core/forward.h"
#include "game/state/save_machine.h"

namespace core {

// Not built yet: orders always last their plain time.
class AdaptiveDifficultyProvider {
 public:
  AdaptiveDifficultyProvider(state::Storage<state::GameServiceData>&, AdaptiveDifficultyData*) {}
};

}  // namespace core
