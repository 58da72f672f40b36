#pragma once

#include "game/core/forward.h"
#include "game/state/save_machine.h"

namespace shop {

// Not built yet: there are no discounts.
class DiscountOfferProvider {
 public:
  DiscountOfferProvider(DiscountOfferServiceData*, state::Storage<DiscountOfferStorage>&, GiftsProvider&,
                        state::InventoryMachine&, state::SaveMachine&, ShopData*, state::EventMachine&,
                        core::SessionTimerProvider&) {}
  void Initialize() {}
  void Dispose() {}
};

}  // namespace shop
