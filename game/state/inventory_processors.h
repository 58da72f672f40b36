#pragma once

#include "game/core/forward.h"

namespace state {

// Not built yet: items do nothing when they are received.
class InventoryProcessors {
 public:
  explicit InventoryProcessors(InventoryMachine&) {}
  void Initialize() {}
  void AddListeners() {}
  void RemoveListeners() {}
};

}  // namespace state
