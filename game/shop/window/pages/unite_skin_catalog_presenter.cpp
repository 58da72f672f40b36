/*
 * Runs the catalogue page for skins, where an owned product is put on instead of bought. Selecting
 * a product shows its state, lists its parts if it has several lots, and starts Dress to try it on
 * in the preview. OnAct either equips an owned product through PutOn or leaves the purchase to the
 * base. IsSkinUsed, which compares a product's elements with what the player has equipped, drives
 * the tile sign, the button text and the default selection.
 */
#include "game/shop/window/pages/unite_skin_catalog_presenter.h"

#include <algorithm>

#include "game/core/screens/pieces.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/shop/window/shop_tiles.h"
#include "game/skins/characters/i_skin_data.h"
#include "game/skins/characters/skin_service_data.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/player_provider.h"
#include "game/ui/preview/preview_page.h"
#include "game/ui/preview/preview_provider.h"

namespace shop {
namespace {

// Null both for a lot without a main item and for one whose item is no skin.
const state::SkinObject* SkinOf(const ProductLotData& lot) {
  return lot.mainItem ? dynamic_cast<const state::SkinObject*>(lot.mainItem->item) : nullptr;
}

// An outfit stands for all its elements.
std::vector<std::string> ElementsOf(const state::SkinObject& skin) {
  // A single element gives its own id, a kit the ids of its elements; other content gives an empty
  // list, which IsSkinUsed takes as not worn.
  if (auto* element = dynamic_cast<const skins::ISkinData*>(skin.content)) return {element->ID()};
  std::vector<std::string> ids;
  if (auto* kit = dynamic_cast<const skins::SkinKit*>(skin.content)) {
    for (const skins::SkinElement* element : kit->elements) ids.push_back(element->ID());
  }
  return ids;
}

}  // namespace

UniteSkinCatalogPresenter::UniteSkinCatalogPresenter(const ShopWindowLinks& links,
                                                     UniteCatalogComponent& view)
    : UniteCatalogPresenter(links, view), _content(*view.offerContent) {
  _content.OnItemSelectedEvent.Add(
      this, [this](const IPresentableProduct& part) { _description.SetPresentable(part); });
}

void UniteSkinCatalogPresenter::Hide() {
  _content.DisposeView();
  UniteCatalogPresenter::Hide();
}

// A product marked isOwnedVisible appears only once it is bought; the others are listed from the
// start.
bool UniteSkinCatalogPresenter::IsListed(const ProductItemData& product) const {
  return !product.isOwnedVisible || _links.shop.IsProductPurchased(product);
}

// In a bundle, lots that are no skin and hidden skins are passed over, so for money, a hidden skin
// and a hat the hat alone decides. A single lot gets no such pardon: if it is no skin, the product
// is not in use.
bool UniteSkinCatalogPresenter::IsSkinUsed(const ProductItemData& product) const {
  const bool isBundle = product.lots.size() > 1;
  return std::ranges::all_of(product.lots, [&](const ProductLotData& lot) {
    const state::SkinObject* skin = SkinOf(lot);
    if (!skin) return isBundle;
    if (isBundle && skin->hidden) return true;
    const std::vector<std::string> elements = ElementsOf(*skin);
    // all_of is true for an empty list, so without the first test a skin with no known elements
    // would count as worn.
    return !elements.empty() &&
           std::ranges::all_of(elements, [&](const std::string& id) { return _links.player.IsEquipped(id); });
  });
}

void UniteSkinCatalogPresenter::RefreshTile(UniteProductItem& tile, const ProductItemData& product) {
  UniteCatalogPresenter::RefreshTile(tile, product);
  if (!_links.shop.IsProductPurchased(product)) {
    // A secret product hides its picture and note until it is bought, which is why this overrides
    // what the base has just put on the tile.
    if (!product.isSecret) return;
    tile.card->icon->SetSprite("question");
    tile.card->SetNote("");
    return;
  }
  if (!IsSkinUsed(product)) return;
  tile.card->SetSign(core::ItemSign::Worn);
  tile.card->SetNote(core::Ln::Get(core::WordIDs::shop_worn));
}

void UniteSkinCatalogPresenter::Select(const ProductItemData* product) {
  if (product) return UniteCatalogPresenter::Select(product);
  // The first tile in page order whose product is worn wins; if none is, the base gets null.
  for (auto& tile : _items) {
    if (tile && IsSkinUsed(*tile->GetProduct())) return UniteCatalogPresenter::Select(tile->GetProduct());
  }
  UniteCatalogPresenter::Select(nullptr);
}

void UniteSkinCatalogPresenter::OnSelected(const ProductItemData& product) {
  ShowState(product);
  if (product.lots.size() > 1) {
    _content.Populate(_links.shop.CreateContentItems(product.lots));
    _content.SelectFirst();
  } else {
    _content.DisposeView();
    if (!product.lots.empty()) _description.SetLot(product.lots.front());
  }
  Dress(product).Forget();
}

void UniteSkinCatalogPresenter::ShowState(const ProductItemData& product) {
  if (!_links.shop.IsProductPurchased(product)) return;
  _view.buy->SetOwned(
      core::Ln::Get(IsSkinUsed(product) ? core::WordIDs::shop_worn : core::WordIDs::shop_put_on));
}

// All of it over his own clothes.
engine::Task<> UniteSkinCatalogPresenter::Dress(const ProductItemData& product) {
  // Each call takes a new number and compares it after waiting. If he picks A and then B while A
  // is still loading, A finds a higher number and stops, so its parts do not end up on top of B's.
  engine::Ref self(this);
  const int request = ++_request;
  _description.ShowIcon({});
  // Taking off the last try-on first keeps parts of the previous product from mixing with this
  // one.
  co_await _links.preview.ResetSkin();
  for (const ProductLotData& lot : product.lots) {
    if (!self || request != self->_request) co_return;
    co_await self->_links.preview.TryShowSkin(lot.mainItem ? lot.mainItem->item : nullptr);
  }
  // Needed again after the loop, since the last wait may have outlived the presenter or a newer
  // selection.
  if (!self || request != self->_request) co_return;
  ui::PreviewPage::SetTable(self->_links.preview, core::RarityOf(product.Rarity()), self->_view.taken);
}

void UniteSkinCatalogPresenter::OnAct() {
  if (_product && _links.shop.IsProductPurchased(*_product)) return PutOn(*_product);
  UniteCatalogPresenter::OnAct();
}

// A kit of three elements is added by three calls and saved once. The state change is reported
// only after equipping, because IsSkinUsed asks the player what is on.
void UniteSkinCatalogPresenter::PutOn(const ProductItemData& product) {
  for (const ProductLotData& lot : product.lots) {
    if (const state::SkinObject* skin = SkinOf(lot)) {
      for (const std::string& id : ElementsOf(*skin)) _links.player.AddSkinItem(id);
    }
  }
  _links.player.Save();
  OnProductStateChanged(product);
  OnUseEvent(product);
}

}  // namespace shop
