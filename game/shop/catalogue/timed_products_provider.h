#pragma once

#include "game/core/base/forward.h"

namespace shop {

// Not built yet: nothing is sold for a time.
class TimedProductsProvider {
 public:
  TimedProductsProvider(TimerProvider&, state::EventMachine&, state::InventoryMachine&,
                        state::PlayerProvider&, state::InventoryMapperProvider&, state::SaveMachine&) {}
};

}  // namespace shop
