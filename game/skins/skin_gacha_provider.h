#pragma once

#include <functional>

#include "game/core/forward.h"
#include "game/state/save_machine.h"

namespace skins {

// Not built yet: skins cannot be drawn.
class SkinGachaProvider {
 public:
  SkinGachaProvider(state::Storage<ItemSkinsStorage>&, ItemSkinsProvider&,
                    std::function<bool(state::ItemObject*)>) {}
};

}  // namespace skins
