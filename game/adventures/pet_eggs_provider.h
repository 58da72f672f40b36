#pragma once

#include "game/core/forward.h"
#include "game/state/save_machine.h"

namespace adventures {

// Not built yet: no eggs lie in the world and none hatch.
class PetEggsProvider {
 public:
  PetEggsProvider(state::Storage<PetEggsStorage>&, PetEggsConfig*, AdventureProvider&) {}
  void Initialize(state::InventoryMachine&, state::SaveMachine&, state::EventMachine&) {}
};

}  // namespace adventures
