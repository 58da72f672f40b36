#include "game/shop/gifts/gifts_service_data.h"

#include "engine/data/archive.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(shop::GiftDayItem);
ENGINE_ASSET(shop::GiftPickupItem);
ENGINE_ASSET(shop::GiftsServiceData);

namespace shop {

void DayContent::Fields(engine::Archive& a) { a("item", item)("count", count); }
static int64_t CountOf(const std::vector<DayContent>& contents, state::ConsumableType type) {
  int64_t sum = 0;
  for (const DayContent& content : contents) {
    auto* item = dynamic_cast<const state::ConsumableObject*>(content.item);
    if (item && item->consumableType == type) sum += content.count;
  }
  return sum;
}

int64_t GiftDayItem::GetMoneyValue() const { return CountOf(items, state::ConsumableType::Money); }
int64_t GiftDayItem::GetTokenValue() const { return CountOf(items, state::ConsumableType::Token); }

void GiftDayItem::Fields(engine::Archive& a) {
  a("iconRef", iconRef)("description", description)("descriptionCount", descriptionCount)("items", items)(
      "presentFullScreen", presentFullScreen)("nearbyPedestrians", nearbyPedestrians);
}
void GiftPickupItem::Fields(engine::Archive& a) { a("item", item)("gift", gift); }
void DailyGiftsRemoteConfig::Fields(engine::Archive& a) {
  a("id", id)("scheduleEnabled", scheduleEnabled)("scheduleItems", scheduleItems)(
      "scheduleMoney", scheduleMoney)("visibleDays", visibleDays);
}
void GiftsServiceData::Fields(engine::Archive& a) {
  a("gifts", gifts)("giftsDatabase", giftsDatabase)("oneGiftWaitDuration", oneGiftWaitDuration)("lootBoxes",
                                                                                                lootBoxes);
}

}  // namespace shop
