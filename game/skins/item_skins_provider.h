#pragma once

#include "game/core/forward.h"
#include "game/state/save_machine.h"

namespace skins {

// Not built yet: weapons and vehicles have no skins.
class ItemSkinsProvider {
 public:
  ItemSkinsProvider(state::Storage<ItemSkinsStorage>&, ItemSkinsConfig*) {}
};

}  // namespace skins
