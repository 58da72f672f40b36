#pragma once
// Makes the dream come true: he pays what is missing and has the vehicle, or he has got it elsewhere, and the credit is
// paid out to him.

#include "game/core/base/forward.h"
#include "game/machines/dreams/dream_machine_provider.h"
#include "game/state/storage/storage.h"

namespace state {
struct InventoryData;
}

namespace machines {

class DreamMachinePurchase {
 public:
  DreamMachinePurchase(DreamMachineProvider& provider, state::InventoryMachine& inventory,
                       state::Storage<state::InventoryData>& storage)
      : _provider(provider), _inventory(inventory), _storage(storage) {}

  // With `buy` he has asked for it: failures are reported. `received` is the vehicle after a success.
  DreamMachineOperationResult Complete(bool buy, state::ItemObject*& received);

 private:
  DreamMachineOperationResult Execute(bool buy, state::ItemObject*& received);
  DreamMachineOperationResult Stage(const DreamMachineCycle& cycle, const state::ItemObject& vehicle,
                                    bool buy, DreamMachineOperation& op);
  // Once more before the inventory changes: a purchase may have become a gift meanwhile.
  DreamMachineOperationResult CheckStaged(const DreamMachineCycle& cycle, const state::ItemObject& vehicle,
                                          DreamMachineOperation& op);
  bool ApplyToInventory(const DreamMachineOperation& op, state::ItemObject& vehicle);

  DreamMachineProvider& _provider;
  state::InventoryMachine& _inventory;
  state::Storage<state::InventoryData>& _storage;
  bool _busy = false;
};

}  // namespace machines
