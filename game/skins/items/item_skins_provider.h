#pragma once

#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace skins {

struct ItemSkinsStorage;

// Not built yet: weapons and vehicles have no skins. Their screens are to keep away (UiHiddenCheck) while a
// tutorial plays, the dumpsters' too.
class ItemSkinsProvider {
 public:
  ItemSkinsProvider(state::Storage<ItemSkinsStorage>&, ItemSkinsConfig*) {}
};

}  // namespace skins
