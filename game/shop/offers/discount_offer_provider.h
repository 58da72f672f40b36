#pragma once

#include "engine/base/event.h"
#include "engine/scene/node.h"
#include "game/core/base/forward.h"
#include "game/shop/offers/discount_offer_data_provider.h"
#include "game/ui/button_presenter.h"

namespace shop {

struct DiscountOfferScreenData;

// Not built yet: the windows and buttons of a sale.
class DiscountOfferProvider {
 public:
  DiscountOfferProvider(DiscountOfferServiceData* data, state::Storage<DiscountOfferStorage>& storage,
                        GiftsProvider& gifts, state::InventoryMachine& inventory, state::SaveMachine& save,
                        ShopData* shopData, state::EventMachine&, core::SessionTimerProvider& sessionTimer)
      : _dataProvider(data, storage, gifts, inventory, save, shopData, sessionTimer) {}
  void Initialize() { _dataProvider.Initialize(); }
  DiscountOfferDataProvider& GetDataProvider() { return _dataProvider; }

  engine::Event<const DiscountOfferScreenData&> OnScreenOpenedEvent;
  engine::Event<const DiscountOfferScreenData&, bool, bool> OnScreenClosedEvent;  // by the player, silently
  ui::ButtonPresenterPtr CreateGiftsButtonPresenter(engine::Node& view) {
    view.SetActive(false);
    return nullptr;
  }
  ui::ButtonPresenterPtr CreateShopButtonPresenter(engine::Node& view) {
    view.SetActive(false);
    return nullptr;
  }
  void Dispose() { _dataProvider.Dispose(); }

 private:
  DiscountOfferDataProvider _dataProvider;
};

}  // namespace shop
