#pragma once
// Chooses the next dream.

#include "game/machines/dreams/dream_machine_provider.h"

namespace machines {

class DreamMachineSelection {
 public:
  DreamMachineSelection(DreamMachineProvider& provider, state::InventoryMachine& inventory)
      : _provider(provider), _inventory(inventory) {}

  bool CanBrowse() const;
  bool HasPendingConfirmation() const;  // one was begun and has not come to its end
  // The price is the one that he sees.
  bool CanConfirm(const DreamMachineVehicleEntry* entry, int shownPrice) const;
  DreamMachineOperationResult Confirm(const DreamMachineVehicleEntry* entry, int shownPrice);
  DreamMachineOperationResult Recover();

 private:
  DreamMachineOperationResult Commit(const DreamMachineOperation& op);
  DreamMachineProvider& _provider;
  state::InventoryMachine& _inventory;
  bool _busy = false;
};

}  // namespace machines
