#include "game/shop/gifts/gifts_provider.h"

#include "game/shop/gifts/gifts_service_data.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"

namespace shop {

void GiftsProvider::ApplyGifts(const GiftDayItem& gift, int multiplier, bool instantShow) {
  for (const DayContent& content : gift.items) {
    state::ItemObject* item = content.item;
    if (item->stackable || !_inventory.HasPersistentItem(item))
      _inventory.AddItem(item, item->stackable ? content.count * multiplier : 1,
                         state::InventoryGrantSource::Reward);
    if (instantShow && item->isFirstPersonItem) _inventory.ShowItem(item);
  }
  OnGiftAppliedEvent(gift);
}

void GiftsProvider::ApplyPickupGift(const GiftPickupItem& pickup, int multiplier) {
  ApplyGifts(*pickup.gift, multiplier, true);
}

bool GiftsProvider::IsOwned(const GiftDayItem& gift) const {
  bool hasUnique = false;
  for (const DayContent& content : gift.items) {
    if (!content.item || content.item->IsConsumable()) continue;
    if (!_inventory.HasPersistentItem(content.item)) return false;
    hasUnique = true;
  }
  return hasUnique;
}

}  // namespace shop
