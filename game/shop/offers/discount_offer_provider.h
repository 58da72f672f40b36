#pragma once

#include "engine/scene/node.h"
#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"
#include "game/ui/button_presenter.h"

namespace shop {

struct DiscountOfferStorage;

// Not built yet: there are no discounts.
class DiscountOfferProvider {
 public:
  DiscountOfferProvider(DiscountOfferServiceData*, state::Storage<DiscountOfferStorage>&, GiftsProvider&,
                        state::InventoryMachine&, state::SaveMachine&, ShopData*, state::EventMachine&,
                        core::SessionTimerProvider&) {}
  void Initialize() {}
  ui::ButtonPresenterPtr CreateGiftsButtonPresenter(engine::Node& view) {
    view.SetActive(false);
    return nullptr;
  }
  ui::ButtonPresenterPtr CreateShopButtonPresenter(engine::Node& view) {
    view.SetActive(false);
    return nullptr;
  }
  void Dispose() {}
};

}  // namespace shop
