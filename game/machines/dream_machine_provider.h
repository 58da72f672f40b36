#pragma once

#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace machines {

struct DreamMachineStorage;

// Not built yet: the dream machine builds no vehicles.
class DreamMachineProvider {
 public:
  DreamMachineProvider(DreamMachineSettings*, state::Storage<DreamMachineStorage>&,
                       state::InventoryMapperProvider&, state::InventoryMachine&) {}
  void Initialize() {}
  void AddListeners() {}
  void RemoveListeners() {}
};

}  // namespace machines
