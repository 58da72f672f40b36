#pragma once

#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace adventures {

struct PetEggsStorage;

// Not built yet: no eggs lie in the world and none hatch.
class PetEggsProvider {
 public:
  PetEggsProvider(state::Storage<PetEggsStorage>&, PetEggsConfig*, AdventureProvider&) {}
  void Initialize(state::InventoryMachine&, state::SaveMachine&, state::EventMachine&) {}
};

}  // namespace adventures
