#pragma once

#include "game/core/forward.h"
#include "game/state/save_machine.h"

namespace state {

// Not built yet: the player owns nothing.
class InventoryMachine {
 public:
  InventoryMachine(Storage<InventoryData>&, InventorySettings*) {}
  void Dispose() {}
  bool HasPersistentItem(ItemObject*) const { return false; }
};

}  // namespace state
