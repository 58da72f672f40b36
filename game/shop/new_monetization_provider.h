#pragma once

#include "game/core/forward.h"
#include "game/state/save_machine.h"

namespace shop {

// Not built yet: no offers are counted or held back.
class NewMonetizationProvider {
 public:
  NewMonetizationProvider(NewMonetizationData*, state::Storage<NewMonetizationStorage>&, GiftsProvider&,
                          state::InventoryMachine&) {}
};

}  // namespace shop
