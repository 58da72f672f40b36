#include "game/shop/rent/rent_service_data.h"

#include "engine/data/archive.h"
#include "game/core/time/worker_settings.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(shop::RentServiceData);

namespace shop {

void RentSpawnCollectionItem::Fields(engine::Archive& a) {
  a("item", item)("count", count, engine::AtLeast(0))("iconOverride", iconOverride, engine::MayBeMissing);
}
void RentSpawnCollection::Fields(engine::Archive& a) { a("level", level)("items", items); }
void RentSpawnRemoteCollectionItem::Fields(engine::Archive& a) {
  a("id", id)("count", count, engine::AtLeast(0));
}
void RentSpawnRemoteCollection::Fields(engine::Archive& a) { a("level", level)("items", items); }
void RentRemoteConfig::Fields(engine::Archive& a) {
  a("spawnOfferDuration", spawnOfferDuration)("spawnOfferDelay", spawnOfferDelay)("spawnCollections",
                                                                                  spawnCollections);
}
void HealthUpData::Fields(engine::Archive& a) {
  a("HealthItem", HealthItem)("Count", Count, engine::AtLeast(0))("HealthLowValue", HealthLowValue)("Icon",
                                                                                                    Icon);
}
void RentServiceData::Fields(engine::Archive& a) {
  a("vehicleDuration", vehicleDuration)("weaponDuration", weaponDuration)("alertPercent", alertPercent)(
      "worker", worker)("spawnOfferDuration", spawnOfferDuration)("spawnOfferDelay", spawnOfferDelay)(
      "spawnSearchRadius", spawnSearchRadius)("limitedOfferItems", limitedOfferItems)(
      "adOfferDailyVehicles", adOfferDailyVehicles)("adOfferDailyWeapons", adOfferDailyWeapons)(
      "adOfferWeaponAmmo", adOfferWeaponAmmo)("spawnCollections", spawnCollections)(
      "healthUpData", healthUpData)("adsIconTexture", adsIconTexture)("shopIconTexture", shopIconTexture)(
      "shopIconInactiveTexture", shopIconInactiveTexture);
}

}  // namespace shop
