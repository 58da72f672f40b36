#pragma once

#include <functional>

#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace skins {

struct ItemSkinsStorage;

// Not built yet: skins cannot be drawn.
class SkinGachaProvider {
 public:
  SkinGachaProvider(state::Storage<ItemSkinsStorage>&, ItemSkinsProvider&,
                    std::function<bool(state::ItemObject*)>) {}
};

}  // namespace skins
