#pragma once

#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace shop {

struct UnlockCountersStorage;

// Not built yet: nothing is sold.
class ShopProvider {
 public:
  ShopProvider(services::AdvertsProvider&, state::Storage<UnlockCountersStorage>&, ShopData*,
               core::TimeScaleProvider&, state::EventMachine&, state::InventoryMachine&, TimerProvider&,
               DiscountOfferProvider&, story::TutorialProvider&, core::RegistrationProvider&,
               NewMonetizationProvider&, TimedProductsProvider&) {}
};

}  // namespace shop
