#pragma once

#include "game/core/base/forward.h"
#include "game/scene/objects/pausable.h"
#include "game/state/storage/storage.h"

namespace shop {

struct UnlockCountersStorage;

// Not built yet: nothing is sold.
class ShopProvider : public scene::IPausable {
 public:
  ShopProvider(services::AdvertsProvider&, state::Storage<UnlockCountersStorage>&, ShopData*,
               core::TimeScaleProvider&, state::EventMachine&, state::InventoryMachine&, TimerProvider&,
               DiscountOfferProvider&, story::TutorialProvider&, core::RegistrationProvider&,
               NewMonetizationProvider&, TimedProductsProvider&) {}

  // Not built yet: the pause that the shop's screen holds.
  void Pause() override {}
  void Resume() override {}
  bool IsPaused() const override { return false; }
};

}  // namespace shop
