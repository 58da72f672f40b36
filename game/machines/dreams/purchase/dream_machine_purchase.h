#pragma once
// Makes the dream come true: he pays what is missing and has the vehicle, or he has got it elsewhere, and the credit is
// paid out to him.

#include "game/core/base/forward.h"
#include "game/machines/dreams/dream_machine_provider.h"

namespace machines {

class DreamMachinePurchase {
 public:
  DreamMachinePurchase(DreamMachineProvider& provider, state::InventoryMachine& inventory)
      : _provider(provider), _inventory(inventory) {}

  // With `buy` he has asked for it: failures are reported. `received` is the vehicle after a success.
  DreamMachineOperationResult Complete(bool buy, state::ItemObject*& received);

 private:
  DreamMachineOperationResult Execute(bool buy, state::ItemObject*& received);

  DreamMachineProvider& _provider;
  state::InventoryMachine& _inventory;
};

}  // namespace machines
