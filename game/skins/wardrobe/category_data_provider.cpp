/*
 * Lists what one wardrobe tab offers, either the pieces of a category or the kits of the
 * catalogue. The constructor used decides which, by setting just one of the two pointers. Both
 * lists are built anew at each call, so they follow what he owns at that moment.
 */
#include "game/skins/wardrobe/category_data_provider.h"

#include "game/skins/characters/skin_catalog_data.h"
#include "game/skins/characters/skin_provider.h"
#include "game/skins/characters/skin_service_data.h"
#include "game/skins/wardrobe/category_data.h"

namespace skins {
namespace {

std::vector<ShopItemData> Joined(std::vector<ShopItemData> first, const std::vector<ShopItemData>& last) {
  first.insert(first.end(), last.begin(), last.end());
  return first;
}

}  // namespace

CategoryDataProvider::CategoryDataProvider(const CategoryData& category, const SkinProvider& provider)
    : _category(&category), _provider(&provider), _icon(category.icon) {}
CategoryDataProvider::CategoryDataProvider(const SkinCatalogData& catalog, const SkinProvider& provider)
    : _catalog(&catalog), _provider(&provider), _icon(catalog.kitsCategoryIcon) {}

std::vector<ShopItemData> CategoryDataProvider::GetItems() const {
  return _category ? GetPieces() : GetKits();
}

std::vector<ShopItemData> CategoryDataProvider::GetPieces() const {
  std::vector<ShopItemData> items, stillSecret;
  for (const ItemData& item : _category->items) {
    // Drops missing content as well, since the cast of a null pointer is null.
    if (!dynamic_cast<const ISkinData*>(item.content)) continue;
    const SkinCatalogEntryData* entry = _provider->GetCatalogEntry(item.content);
    // A piece without a catalogue entry is shown; only an entry can hide it.
    if (entry && !_provider->IsCatalogEntryVisible(entry)) continue;
    // Unowned secrets go last: A, secret B, C comes out as A, C, B. Once owned, B is back in its
    // place.
    const bool isHidden = item.secret && !_provider->IsOwned(item.content);
    (isHidden ? stillSecret : items)
        .push_back({item.Icon(), item.price, item.secret, item.content, item.currency});
  }
  return Joined(std::move(items), stillSecret);
}

std::vector<ShopItemData> CategoryDataProvider::GetKits() const {
  std::vector<ShopItemData> owned, others;
  for (const SkinKit* kit : _catalog->kits) {
    const SkinKitState state = _provider->GetKitState(kit);
    // Owned kits come first, each group in catalogue order. An invisible kit is left out even when
    // owned.
    if (state.IsVisible) (state.IsOwned ? owned : others).push_back({.Icon = kit->Icon(), .Content = kit});
  }
  return Joined(std::move(owned), others);
}

}  // namespace skins
