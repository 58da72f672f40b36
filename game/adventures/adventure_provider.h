#pragma once

#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace adventures {

struct AdventureStorage;

// Not built yet: there are no adventures.
class AdventureProvider {
 public:
  AdventureProvider(state::Storage<AdventureStorage>&, AdventuresConfig*) {}
};

}  // namespace adventures
