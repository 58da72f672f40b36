#pragma once

#include "game/core/forward.h"
#include "game/state/save_machine.h"

namespace adventures {

// Not built yet: there are no adventures.
class AdventureProvider {
 public:
  AdventureProvider(state::Storage<AdventureStorage>&, AdventuresConfig*) {}
};

}  // namespace adventures
