#include "game/shop/gifts/gifts_service_data.h"

#include "engine/data/archive.h"

ENGINE_ASSET(shop::AdvertsGiftsData);
ENGINE_ASSET(shop::GiftsServiceData);

namespace shop {

void DailyGiftsRemoteConfig::Fields(engine::Archive& a) {
  a("id", id)("scheduleEnabled", scheduleEnabled)("scheduleItems", scheduleItems)(
      "scheduleMoney", scheduleMoney)("visibleDays", visibleDays);
}
void AdvertsGiftsData::Fields(engine::Archive& a) { a("data", data); }
void GiftsServiceData::Fields(engine::Archive& a) {
  a("gifts", gifts)("giftsDatabase", giftsDatabase)("oneGiftWaitDuration", oneGiftWaitDuration)(
      "lootBoxes", lootBoxes)("advertsGifts", advertsGifts);
}

}  // namespace shop
