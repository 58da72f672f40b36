#pragma once

#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace shop {

struct NewMonetizationStorage;

// Not built yet: no offers are counted or held back.
class NewMonetizationProvider {
 public:
  NewMonetizationProvider(NewMonetizationData*, state::Storage<NewMonetizationStorage>&, GiftsProvider&,
                          state::InventoryMachine&) {}
};

}  // namespace shop
