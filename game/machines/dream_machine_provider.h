#pragma once

#include "game/core/forward.h"
#include "game/state/save_machine.h"

namespace machines {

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
