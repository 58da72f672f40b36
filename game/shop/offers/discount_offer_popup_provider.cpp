#include "game/shop/offers/discount_offer_popup_provider.h"

#include "game/player/hud/at_leisure.h"
#include "game/shop/catalogue/unite_shop_provider.h"
#include "game/shop/offers/discount_offer_group_data.h"
#include "game/shop/offers/discount_offer_provider.h"
#include "game/shop/window/pages/unite_purchases_presenter.h"

namespace shop {

DiscountOfferPopupProvider::DiscountOfferPopupProvider(UniteShopProvider& shop, DiscountOfferProvider& offers)
    : _shop(shop), _offers(offers) {
  _listening.Add(offers.GetDataProvider().OnActivatedEvent, [this] {
    player::OpenWhenNotBusy([self = engine::Ref(this)] {  // he may have driven through the arch
      if (self) self->PopupMainOffer(AttractorPlacement);
    });
  });
  _listening.Add(offers.GetDataProvider().OnGiftsReceivedEvent, [&offers] {
    ShowGot(PresentableProductFactory().Create(offers.GetDataProvider().GetOffer()->giftsGroup->giftItems));
  });
  _listening.Add(offers.OnScreenContinueEvent, this, &DiscountOfferPopupProvider::OnContinue);
  _listening.Add(offers.OnScreenClosedEvent,
                 [this](const DiscountOfferScreenData&, bool isUserAction, bool) { OnClosed(isUserAction); });
  _listening.Add(offers.OnShopClickedEvent, [this] { _shop.Show("discount_button"); });
  _listening.Add(shop.OnCloseByUserEvent, [this] {
    if (!_mainOfferPresented || _purchaseOfferPresented) return;
    player::OpenWhenNotBusy([self = engine::Ref(this)] {
      if (self) self->PopupPurchaseOffer(self->_placement + "_shop");
    });
  });
}

void DiscountOfferPopupProvider::PopupMainOffer(const std::string& placement) {
  const DiscountOfferDataProvider& data = _offers.GetDataProvider();
  if (_mainOfferPresented || !data.IsEventActivated()) return;
  _placement = placement;
  _mainOfferPresented = true;
  if (!data.MainOfferEnabled()) return PopupPurchaseOffer(placement);
  _offers.ShowMainOfferScreen(placement, *data.GetOffer());
}

void DiscountOfferPopupProvider::PopupPurchaseOffer(const std::string& placement) {
  const DiscountOfferDataProvider& data = _offers.GetDataProvider();
  if (!_mainOfferPresented || _purchaseOfferPresented || !data.IsEventActivated() || data.IsGiftReceived() ||
      !data.PurchaseOfferEnabled())
    return;
  _purchaseOfferPresented = true;
  _offers.ShowPurchaseOfferScreen(placement, *data.GetOffer());
}

void DiscountOfferPopupProvider::OnContinue(const DiscountOfferScreenData& screen) {
  if (!_offers.GetDataProvider().HasOffer()) return;
  const std::string source = _placement + "_" + screen.ScreenId;
  _shopPresented = true;
  _offers.CloseMainOfferScreen(true, true);
  _offers.ClosePurchaseOfferScreen(true, true);
  _shop.Show(source);
}

void DiscountOfferPopupProvider::OnClosed(bool isUserAction) {
  if (isUserAction && !_shopPresented && !_purchaseOfferPresented) PopupPurchaseOffer(_placement);
}

}  // namespace shop
