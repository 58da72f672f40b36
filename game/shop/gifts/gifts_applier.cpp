#include "game/shop/gifts/gifts_applier.h"

#include "engine/base/errors.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/skins/characters/i_skin_data.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/player_provider.h"

namespace shop {

using state::InventoryGrantSource;

void SkinApplier::Apply(engine::Asset* data, int, bool) {
  if (auto* skin = dynamic_cast<skins::ISkinData*>(data)) _player.AddSkinItem(skin->ID());
}

void InventoryApplier::Apply(engine::Asset* data, int count, bool instantShow) {
  auto* item = dynamic_cast<state::ItemObject*>(data);
  if (!item) return;
  _inventory.AddItem(item, count, InventoryGrantSource::Reward);
  if (instantShow && item->isFirstPersonItem) _inventory.ShowItem(item);
}

void ProductApplier::Apply(engine::Asset* data, int, bool instantShow) {
  auto* product = dynamic_cast<ProductItemData*>(data);
  if (!product) return;
  auto give = [this](const state::PurchasableObject* entry) {
    state::ItemObject* item = entry ? entry->item : nullptr;
    if (item) _inventory.AddItem(item, entry->count, InventoryGrantSource::Reward);
    return item;
  };
  for (const ProductLotData& lot : product->lots) {
    state::ItemObject* main = give(lot.mainItem);
    give(lot.extraItem);
    if (instantShow && main && main->isFirstPersonItem) _inventory.ShowItem(main);
  }
}

void GiftsApplier::Apply(engine::Asset* data, int count, bool instantShow) {
  if (dynamic_cast<skins::ISkinData*>(data)) return _skins.Apply(data, count, instantShow);
  if (dynamic_cast<state::ItemObject*>(data)) return _items.Apply(data, count, instantShow);
  if (dynamic_cast<ProductItemData*>(data)) return _products.Apply(data, count, instantShow);
  throw engine::InvalidOperation("Gift Applier is not found");
}

}  // namespace shop
