#pragma once

#include "game/core/forward.h"
#include "game/state/save_machine.h"

namespace shop {

// Not built yet: nothing is sold.
class ShopProvider {
 public:
  ShopProvider(services::AdvertsProvider&, state::Storage<state::UnlockCountersStorage>&, ShopData*,
               core::TimeScaleProvider&, state::EventMachine&, state::InventoryMachine&, TimerProvider&,
               DiscountOfferProvider&, story::TutorialProvider&, core::RegistrationProvider&,
               NewMonetizationProvider&, TimedProductsProvider&) {}
};

}  // namespace shop
