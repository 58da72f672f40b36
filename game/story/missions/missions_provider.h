#pragma once

#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace story {

struct MissionsStorage;

// Not built yet: there are no missions.
class MissionsProvider {
 public:
  MissionsProvider(state::Storage<MissionsStorage>&, MissionsServiceData*) {}
};

}  // namespace story
