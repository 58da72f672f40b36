#include "game/shop/offers/single/single_offer_screen.h"

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pieces/price_button_view.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/windows/takes_menu_key.h"
#include "game/core/screens/windows/window_hold.h"
#include "game/core/text/strings.h"
#include "game/core/time/date_time.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/shop/offers/discount_views.h"
#include "game/shop/offers/offer_event_data.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/ui/animation/shows.h"

namespace shop {

namespace make = engine::make;

void SingleOfferScreen::OnCreated() {
  panel.closeButton->OnClick.Add(this, &SingleOfferScreen::Close);
  panel.buyButton->OnBuyEvent.Add(this, &SingleOfferScreen::OnBuyClicked);
  panel.buyButton->OnTooDearEvent.Add(this, &SingleOfferScreen::OnBuyClicked);
  hideRunnable->Events().onComplete.Add(this, [this] { GetNode().SetActive(false); });
}

void SingleOfferScreen::Init(ShopProvider& shop, const engine::Sprite* cover, const ProductItemData& product,
                             state::EventMachine& events, const std::string& placement) {
  _shopProvider = shop;
  _data = &product;
  _eventMachine = &events;
  _placement = placement;
  panel.Fill(shop, product, cover);
  Report("show");
  showRunnable->Run();
  panel.countdown->SetActive(product.HasExpiration());
}

void SingleOfferScreen::Report(const char* action) const {
  _eventMachine->FireShopOfferAction({_data->ProductName(), action, _placement});
}

// Its time runs on while the game stands still.
void SingleOfferScreen::OnUpdate() {
  const float now = engine::TheClock().UnscaledTime();
  if (!_data || !_shopProvider || !_data->HasExpiration() || _isHiding || now < _nextTick) return;
  _nextTick = now + 1;
  ShowTimeLeft();
}

void SingleOfferScreen::ShowTimeLeft() {
  const double seconds = _shopProvider->GetExpirationSecondsLeft(*_data);
  if (seconds <= 0) return Hide();
  panel.expirationTimeText->SetText(OfferPanel::Countdown(core::TimeSpan::FromSeconds(int64_t(seconds))));
}

void SingleOfferScreen::OnBuyClicked() {
  if (!_shopProvider || !_data || _isHiding) return;
  Report("purchase_click");
  if (_shopProvider->PurchaseProductByCurrency(*_data) != PurchaseResponse::BalanceIsLow) return;
  PlayDeficitFeedback();
  panel.ShowMissing(*_shopProvider, *_data);
}

void SingleOfferScreen::OnPurchaseComplete() {
  Report("purchase_complete");
  Hide();
}

void SingleOfferScreen::Close() {
  if (_isHiding || !_data) return;
  Report("close");
  _requestInterstitial = true;
  Hide();
}

void SingleOfferScreen::Hide() {
  if (!std::exchange(_isHiding, true)) hideRunnable->Run();
}

void SingleOfferScreen::OnDisabled() {
  OnDisableEvent();
  if (std::exchange(_requestInterstitial, false) && _shopProvider)
    _shopProvider->SingleOfferCloseInterstitial();
}

// --- for who is new ---

void NoviceSingleOfferScreen::Init(ShopProvider& shop, const engine::Sprite* cover,
                                   const ProductItemData& product, state::EventMachine& events,
                                   const std::string& placement) {
  constexpr int kUsual = 75;  // percent, without a word of the offer
  SingleOfferScreen::Init(shop, cover, product, events, placement);
  mainProductTitle->SetText(product.offer->Description());
  panel.discountView->SetActive(true);
  panel.discountView->discount->SetText(core::Strings::GetNegativePercents(
      product.offer->discount > 0 ? int(product.offer->discount) : kUsual));
}

// --- how it looks ---

template <class Screen>
static Screen& BuildScreen(engine::Node& node) {
  auto& self = node.AddComponent<Screen>();
  engine::Node& screen =
      make::Screen("Offer", core::CanvasOrder::kWindows)
          .template Component<core::TakesMenuKey>()
          .template Component<core::Unasked>(0.85f, false)  // he may close it sooner
          .template Component<core::HoldsGame>(core::WindowNeeds{.player = state::PlayerPauseType::Shop})
          .With(make::Shade(0.66f), OfferPanel::Make(self.panel))
          .Build(node);
  self.showRunnable = ui::shows::InPauseToo(ui::shows::PopIn(*self.panel.window, 0.8f));
  self.hideRunnable = ui::shows::InPauseToo(ui::shows::FadeOut(screen));
  return self;
}
ENGINE_TEMPLATE("shop/single_offer", [](engine::Node& node) { BuildScreen<SingleOfferScreen>(node); });
ENGINE_TEMPLATE("shop/novice_offer", [](engine::Node& node) {
  auto& self = BuildScreen<NoviceSingleOfferScreen>(node);
  self.mainProductTitle = self.panel.tagText;
});

}  // namespace shop
