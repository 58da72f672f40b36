#include "game/shop/gifts/gifts_service_data.h"

#include "engine/data/archive.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(shop::GiftDayItem);
ENGINE_ASSET(shop::GiftPickupItem);
ENGINE_ASSET(shop::GiftsServiceData);

namespace shop {

void DayContent::Fields(engine::Archive& a) { a("item", item)("count", count); }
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
