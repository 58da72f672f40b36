#include "game/shop/catalogue/shop_data.h"

#include <algorithm>

#include "engine/data/archive.h"
#include "game/core/time/worker_settings.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(shop::UniteShopCategoryData);
ENGINE_ASSET(shop::ShopData);

namespace shop {

void UniteShopCategoryData::Fields(engine::Archive& a) {
  a("screenType", screenType)("title", title)("icon", icon)("subcategories", subcategories)("products",
                                                                                            products);
}
void CurrencyData::Fields(engine::Archive& a) {
  a("type", type)("currency", currency)("lowBalanceMessage", lowBalanceMessage);
}
void RarityColor::Fields(engine::Archive& a) { a("rarity", rarity)("color", color); }
void TagEmoji::Fields(engine::Archive& a) { a("tag", tag)("emoji", emoji); }
void ShopData::Fields(engine::Archive& a) {
  a("singleOfferScreen", singleOfferScreen)("offersMainMenu", offersMainMenu)(
      "uniteShopCategories", uniteShopCategories)("uniteWeaponsCategory", uniteWeaponsCategory)(
      "uniteVehiclesCategory", uniteVehiclesCategory)("uniteCurrencyCategory", uniteCurrencyCategory)(
      "softCurrenciesCategory", softCurrenciesCategory)("hardCurrenciesCategory", hardCurrenciesCategory)(
      "tokenCurrenciesCategory", tokenCurrenciesCategory)("dailyDropCategory", dailyDropCategory)(
      "uniteClothesCategory", uniteClothesCategory)("rarityDefaultColor", rarityDefaultColor)(
      "rarityColors", rarityColors)("currencies", currencies)("podiumSpawnDistance", podiumSpawnDistance)(
      "podiumDespawnDelaySeconds", podiumDespawnDelaySeconds)("podiumTemplate", podiumTemplate)(
      "offerTagToEmojiMap", offerTagToEmojiMap)("podiumOffersWorker", podiumOffersWorker)(
      "podiumOffersProducts", podiumOffersProducts);
}

engine::Color ShopData::GetRarityColor(state::ItemRarity rarity) const {
  auto found = std::ranges::find(rarityColors, rarity, &RarityColor::rarity);
  return found == rarityColors.end() ? rarityDefaultColor : found->color;
}
const CurrencyData* ShopData::GetCurrencyData(core::CurrencyType type) const {
  auto found = std::ranges::find(currencies, type, &CurrencyData::type);
  return found == currencies.end() ? nullptr : &*found;
}
state::ItemObject* ShopData::GetCurrencyItem(core::CurrencyType type) const {
  const CurrencyData* data = GetCurrencyData(type);
  return data ? data->currency : nullptr;
}
core::IconSource ShopData::GetCurrencySprite(core::CurrencyType type) const {
  const state::ItemObject* item = GetCurrencyItem(type);
  return item ? item->Icon() : core::IconSource();
}

}  // namespace shop
