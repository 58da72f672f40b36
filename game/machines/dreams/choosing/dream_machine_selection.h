#pragma once
// Chooses the next dream.

#include "game/machines/dreams/dream_machine_provider.h"

namespace machines {

class DreamMachineSelection {
 public:
  DreamMachineSelection(DreamMachineProvider& provider, state::InventoryMachine& inventory)
      : _provider(provider), _inventory(inventory) {}

  bool CanBrowse() const;
  // The price is the one that he sees.
  bool CanConfirm(const DreamMachineVehicleEntry* entry, int shownPrice) const;
  DreamMachineOperationResult Confirm(const DreamMachineVehicleEntry* entry, int shownPrice);

 private:
  DreamMachineProvider& _provider;
  state::InventoryMachine& _inventory;
};

}  // namespace machines
