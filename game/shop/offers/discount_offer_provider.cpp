#include "game/shop/offers/discount_offer_provider.h"

#include "game/shop/offers/discount_offer_group_data.h"
#include "game/shop/offers/discount_offer_service_data.h"
#include "game/shop/offers/sale/discount_buttons.h"
#include "game/shop/offers/sale/discount_offer_screen.h"
#include "game/state/events/event_machine.h"

namespace shop {

DiscountOfferProvider::DiscountOfferProvider(DiscountOfferServiceData* data,
                                             state::Storage<DiscountOfferStorage>& storage,
                                             GiftsProvider& gifts, state::InventoryMachine& inventory,
                                             state::SaveMachine& save, ShopData* shopData,
                                             state::EventMachine& events,
                                             core::SessionTimerProvider& sessionTimer)
    : _data(data),
      _dataProvider(data, storage, gifts, inventory, save, shopData, sessionTimer),
      _events(events),
      _mainScreen(MakeScreen()),
      _purchaseScreen(MakeScreen()) {
  _events.OnDiscountTriggerActivated.Add(this, [this] { _dataProvider.ActivateEvent(); });
}
DiscountOfferProvider::~DiscountOfferProvider() = default;

std::unique_ptr<DiscountOfferScreenPresenter> DiscountOfferProvider::MakeScreen() {
  if (!_data || !_data->screenTemplate) return nullptr;
  auto screen = std::make_unique<DiscountOfferScreenPresenter>(*_data->screenTemplate, _dataProvider);
  screen->OnOpenedEvent.Add(this,
                            [this](const DiscountOfferScreenData& shown) { OnScreenOpenedEvent(shown); });
  screen->OnClosedEvent.Add(this,
                            [this](const DiscountOfferScreenData& shown, bool isUserAction, bool isSilent) {
                              OnScreenClosedEvent(shown, isUserAction, isSilent);
                            });
  screen->OnContinueEvent.Add(this,
                              [this](const DiscountOfferScreenData& shown) { OnScreenContinueEvent(shown); });
  return screen;
}

void DiscountOfferProvider::Initialize() {
  _dataProvider.Initialize();
  OnInitializedEvent();
}

void DiscountOfferProvider::Dispose() {
  _dataProvider.Dispose();
  _mainScreen.reset();
  _purchaseScreen.reset();
}

void DiscountOfferProvider::Show(DiscountOfferScreenPresenter* screen, const std::string& placement,
                                 const DiscountOfferItemData* offer) {
  if (!screen || !offer) return;
  DiscountOfferScreenData data;
  data.ScreenId = offer->id;
  data.PlacementId = placement;
  data.OfferData = offer;
  screen->Open(std::move(data));
}
void DiscountOfferProvider::ShowMainOfferScreen(const std::string& placement,
                                                const DiscountOfferGroupData& group) {
  Show(_mainScreen.get(), placement, group.mainOffer);
}
void DiscountOfferProvider::ShowPurchaseOfferScreen(const std::string& placement,
                                                    const DiscountOfferGroupData& group) {
  Show(_purchaseScreen.get(), placement, group.purchaseOffer);
}
void DiscountOfferProvider::CloseMainOfferScreen(bool isUserAction, bool isSilent) {
  if (_mainScreen) _mainScreen->Close(isUserAction, isSilent);
}
void DiscountOfferProvider::ClosePurchaseOfferScreen(bool isUserAction, bool isSilent) {
  if (_purchaseScreen) _purchaseScreen->Close(isUserAction, isSilent);
}
bool DiscountOfferProvider::HasScreen() const {
  return (_mainScreen && _mainScreen->IsOpened()) || (_purchaseScreen && _purchaseScreen->IsOpened());
}

ui::ButtonPresenterPtr DiscountOfferProvider::CreateGiftsButtonPresenter(engine::Node& view) {
  return std::make_unique<DiscountGiftsButtonPresenter>(*this, DiscountButtonView::Build(view, "gift"));
}
ui::ButtonPresenterPtr DiscountOfferProvider::CreateShopButtonPresenter(engine::Node& view) {
  return std::make_unique<DiscountShopButtonPresenter>(*this, DiscountButtonView::Build(view, "gem"));
}

}  // namespace shop
