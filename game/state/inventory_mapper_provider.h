#pragma once

#include "game/core/forward.h"

namespace state {

// Not built yet: nothing is looked up by its item.
class InventoryMapperProvider {
 public:
  explicit InventoryMapperProvider(InventoryMapperData*) {}
};

}  // namespace state
