#pragma once

#include <string>

#include "engine/math/vec.h"
#include "game/core/base/forward.h"
#include "game/scene/objects/pausable.h"
#include "game/state/storage/storage.h"

namespace state {
enum class ItemRarity : int;
}

namespace shop {

struct UnlockCountersStorage;

// Not built yet: nothing is sold.
class ShopProvider : public scene::IPausable {
 public:
  ShopProvider(services::AdvertsProvider&, state::Storage<UnlockCountersStorage>&, ShopData* data,
               core::TimeScaleProvider&, state::EventMachine&, state::InventoryMachine&, TimerProvider&,
               DiscountOfferProvider&, story::TutorialProvider&, core::RegistrationProvider&,
               NewMonetizationProvider&, TimedProductsProvider&)
      : _data(data) {}

  engine::Color GetRarityColor(state::ItemRarity rarity) const;
  // Not built yet: the window of one offer.
  void ShowSingleOffer(const ProductItemData&, const std::string& /*placement*/, bool /*stopTime*/,
                       bool /*ignorePopupState*/) {}

  std::function<bool()> CanShow;  // others may keep it closed
  bool HasScreen() const { return false; }

  // Not built yet: the pause that the shop's screen holds.
  void Pause() override {}
  void Resume() override {}
  bool IsPaused() const override { return false; }

 private:
  const ShopData* _data;
};

}  // namespace shop
