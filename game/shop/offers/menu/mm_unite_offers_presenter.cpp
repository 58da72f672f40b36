#include "game/shop/offers/menu/mm_unite_offers_presenter.h"

#include "game/core/screens/pieces.h"
#include "game/core/screens/pieces/price_button_view.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/screen_shape.h"
#include "game/core/screens/windows/takes_menu_key.h"
#include "game/scene/objects/game_objects.h"
#include "game/shop/catalogue/shop_data.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/shop/offers/offer_event_data.h"
#include "game/shop/window/pages/unite_content_presenter.h"
#include "game/shop/window/pages/unite_purchases_presenter.h"
#include "game/shop/window/shop_tiles.h"
#include "game/state/events/event_machine.h"

namespace shop {

namespace make = engine::make;
namespace pieces = core::pieces;
using engine::Node;

MmUniteOffersView& MmUniteOffersView::Build(Node& node) {
  auto& self = node.AddComponent<MmUniteOffersView>();
  make::Screen("MenuOffers")
      .With(make::Column(16).Named("Offers").At(engine::Place::Left, 32, 40).Keep(self.offersList))
      .Build(node);
  make::Screen("MenuOffer", core::CanvasOrder::kWindows)
      .Component<core::TakesMenuKey>()
      .Hidden()
      .Keep(self.offerScreen)
      .With(make::Shade(0.66f), OfferPanel::Make(self.panel))
      .Build(node);
  return self;
}

MmUniteOffersPresenter::MmUniteOffersPresenter(ShopProvider& shop, state::EventMachine& events,
                                               MmUniteOffersView& view)
    : _shopProvider(shop), _eventMachine(events), _view(view), _products(shop.GetData().offersMainMenu) {
  _contentPresenter = std::make_unique<UniteContentPresenter>(*view.panel.contents);
  _listening.Add(view.panel.buyButton->OnBuyEvent, this, &MmUniteOffersPresenter::Buy);
  _listening.Add(view.panel.closeButton->OnClick, this, &MmUniteOffersPresenter::Close);
  _listening.Add(view.panel.buyButton->OnTooDearEvent, this, &MmUniteOffersPresenter::Buy);
}
MmUniteOffersPresenter::~MmUniteOffersPresenter() {
  if (_view) scene::GameObjects::DeleteChildren(*_view->offersList);
}

engine::Task<> MmUniteOffersPresenter::Create(engine::Ref<MmUniteOffersPresenter> self) {
  std::vector<engine::Task<const engine::Sprite*>> loads;
  for (const ProductItemData* product : self->_products) {
    if (!product->HasOffer()) continue;
    loads.push_back(self->_icons.Load(product->offer->sprite));
    loads.push_back(self->_icons.Load(product->offer->cover));
  }
  for (auto& load : loads) co_await load;
}

void MmUniteOffersPresenter::Populate() {
  if (!_view) return;
  scene::GameObjects::DeleteChildren(*_view->offersList);
  const bool isNarrow = core::IsNarrowScreen();  // there the names would hide his face
  for (const ProductItemData* product : _products) {
    if (!product->HasOffer() || _shopProvider.IsProductPurchased(*product)) continue;
    const engine::Sprite* picture = _icons.GetLoaded(product->offer->sprite);
    engine::Ref<engine::Image> icon;
    Node& button = make::Button("Offer_" + ElementName(*product), product->offer->Title(), "normal")
                       .Size(isNarrow ? 88 : 400, 96)
                       .Pad({84, 0, 12, 0})  // the picture's place is free
                       .With(make::Picture("Icon", 68, 68).At(engine::Place::Left, 10, 0).Keep(icon))
                       .OnClick(this, [this, product] { ShowOffer(*product); })
                       .Build(*_view->offersList);
    button.Find("Label")->SetActive(!isNarrow);
    if (picture) icon->SetSprite(picture);
    icon->GetNode().SetActive(picture != nullptr);
  }
}

void MmUniteOffersPresenter::Report(const char* action) const {
  _eventMachine.FireMainMenuOfferAction({_shown->ProductName(), action, Placement});
}

void MmUniteOffersPresenter::ShowOffer(const ProductItemData& product) {
  if (_shown) return;
  _shown = &product;
  _purchasesPresenter = std::make_unique<UnitePurchasesPresenter>(_shopProvider, *_view);
  _purchasesPresenter->OnTakeEvent.Add(this, &MmUniteOffersPresenter::OnPurchaseTaken);
  _contentPresenter->Populate(_shopProvider.BringsSaleGift(product)
                                  ? _shopProvider.CreateContentItemsWithGifts(product.lots)
                                  : _shopProvider.CreateContentItems(product.lots));
  _view->panel.Fill(_shopProvider, product, _icons.GetLoaded(product.offer->cover));
  Report("open");
  _view->offerScreen->SetActive(true);
  _view->PlayClickFeedback();
  OnOfferShowEvent();
}

void MmUniteOffersPresenter::Buy() {
  if (!_shown) return;
  Report("purchase_click");
  if (_shopProvider.PurchaseProductByCurrency(*_shown) != PurchaseResponse::BalanceIsLow) return;
  _view->PlayDeficitFeedback();
  _view->panel.ShowMissing(_shopProvider, *_shown);
}

void MmUniteOffersPresenter::OnPurchaseTaken() {
  if (_shown) Report("purchase_complete");
  HideOffer();
  Populate();
}

void MmUniteOffersPresenter::Close() {
  if (!_shown) return;
  Report("close");
  _shopProvider.MainMenuOfferCloseInterstitial([this] { HideOffer(); });
}

void MmUniteOffersPresenter::HideOffer() {
  if (!std::exchange(_shown, nullptr)) return;
  _view->offerScreen->SetActive(false);
  _previousPurchases = std::move(_purchasesPresenter);  // it may be what calls
  OnOfferHideEvent();
}

}  // namespace shop
