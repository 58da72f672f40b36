/*
 * Extends the base catalogue page for products sold as offers: it decides which are listed, adds
 * picture, popular mark, countdown and value tag to a tile, and shows what the selected offer
 * contains. A selection reaches OnSelected, which fills _content with the product's lots; a pick
 * in that list comes back through OnItemSelectedEvent and updates the description and the stage.
 * _source must be set before a product is selected, because OnSelected reads it to decide on the
 * navigation button.
 */
#include "game/shop/window/pages/unite_offers_presenter.h"

#include "game/core/screens/pieces.h"
#include "game/core/text/strings.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/shop/offers/single/offer_panel.h"
#include "game/shop/window/shop_tiles.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/items.h"

namespace shop {

UniteOffersPresenter::UniteOffersPresenter(const ShopWindowLinks& links, UniteCatalogComponent& view)
    : UniteCatalogPresenter(links, view), _content(*view.offerContent, view.gifts.Get()) {
  _content.OnItemSelectedEvent.Add(this, &UniteOffersPresenter::OnContentSelected);
  view.navigation->OnClick.Add(this, &UniteOffersPresenter::OnNavigationButtonClicked);
}

void UniteOffersPresenter::Hide() {
  _content.DisposeView();
  _view.navigation->GetNode().SetActive(false);
  UniteCatalogPresenter::Hide();
}

// An expired product is dropped even if it was bought. A bought one stays unless hideAfterPurchase
// is set.
bool UniteOffersPresenter::IsListed(const ProductItemData& product) const {
  return !_links.shop.IsProductExpired(product) &&
         !(product.hideAfterPurchase && _links.shop.IsProductPurchased(product));
}

void UniteOffersPresenter::FillTile(UniteProductItem& tile, const ProductItemData& product) {
  UniteCatalogPresenter::FillTile(tile, product);
  // The base has filled the tile already, so an offer without a hero sprite keeps the icon it got
  // there.
  if (const engine::Sprite* picture = product.offer ? _links.shop.GetHeroSprite(*product.offer) : nullptr)
    tile.card->icon->SetSprite(picture);
  tile.popular->SetActive(product.offer && product.offer->isPopular);
  if (!product.HasExpiration()) return;
  tile.countdown->GetNode().Parent()->Parent()->SetActive(true);
  tile.countdown->Count(
      [this, &product] { return core::TimeSpan::FromSeconds(_links.shop.GetExpirationSecondsLeft(product)); },
      &OfferPanel::Countdown);
  // Removing the tile may leave nothing selected; the contents and the button of the ended offer
  // would then stay on the page.
  tile.countdown->OnEnded.Add(this, [this, &tile] {
    RemoveTile(tile);
    if (Selected()) return;  // it was the last
    _content.DisposeView();
    _view.navigation->GetNode().SetActive(false);
  });
}

void UniteOffersPresenter::RefreshTile(UniteProductItem& tile, const ProductItemData& product) {
  UniteCatalogPresenter::RefreshTile(tile, product);
  if (product.offer && product.offer->valuePercent > 0 && !_links.shop.IsProductPurchased(product))
    tile.SetTag(core::Strings::GetOfferValuePercent(product.offer->valuePercent));
}

void UniteOffersPresenter::OnSelected(const ProductItemData& product) {
  // The first lot alone decides: a Zone there shows the button, unless the shop was opened from
  // "main_menu".
  const state::PurchasableObject* entry = product.lots.empty() ? nullptr : product.lots.front().mainItem;
  _view.navigation->GetNode().SetActive(entry && entry->purchasableType == state::PurchasableType::Zone &&
                                        _source != "main_menu");
  _content.Populate(_links.shop.CreateContentItems(product.lots));
  if (_links.shop.BringsSaleGift(product))
    _content.PopulateExtraSection(_links.shop.CreateContentGiftsItems());
  _content.SelectFirst();
}

void UniteOffersPresenter::OnContentSelected(const IPresentableProduct& content) {
  _description.SetPresentable(content);
  ShowOnStage(content.GetMainItem(), content.GetIcon()).Forget();
}

void UniteOffersPresenter::OnNavigationButtonClicked() {
  // Reads mainItem without a test of its own: OnSelected turns the button on only when the first
  // lot has one.
  if (_product && !_product->lots.empty())
    _links.events.FireNavigationButtonClicked(_product->lots.front().mainItem->item);
}

}  // namespace shop
