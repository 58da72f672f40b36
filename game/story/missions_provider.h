#pragma once

#include "game/core/forward.h"
#include "game/state/save_machine.h"

namespace story {

// Not built yet: there are no missions.
class MissionsProvider {
 public:
  MissionsProvider(state::Storage<state::MissionsStorage>&, MissionsServiceData*) {}
};

}  // namespace story
