#include "game/shop/catalogue/shop_data.h"

#include "engine/data/archive.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(shop::ProductItemData);
ENGINE_ASSET(shop::UniteShopCategoryData);
ENGINE_ASSET(shop::ShopData);

namespace shop {

void ProductLotData::Fields(engine::Archive& a) {
  a("mainItem", mainItem)("extraItem", extraItem)("hidden", hidden);
}
void ProductItemData::Fields(engine::Archive& a) {
  a("currency", currency)("price", price)("discount", discount)("isNew", isNew)(
      "iconOverrideRef", iconOverrideRef)("titleOverride", titleOverride)("rarityOverride", rarityOverride)(
      "lots", lots);
}
void UniteShopCategoryData::Fields(engine::Archive& a) {
  a("screenType", screenType)("title", title)("icon", icon)("subcategories", subcategories)("products",
                                                                                            products);
}
void CurrencyData::Fields(engine::Archive& a) {
  a("type", type)("currency", currency)("lowBalanceMessage", lowBalanceMessage);
}
void RarityColor::Fields(engine::Archive& a) { a("rarity", rarity)("color", color); }
void ShopData::Fields(engine::Archive& a) {
  a("itemsPerColumn", itemsPerColumn)("uniteShopCategories", uniteShopCategories)(
      "uniteWeaponsCategory", uniteWeaponsCategory)("uniteVehiclesCategory", uniteVehiclesCategory)(
      "uniteCurrencyCategory", uniteCurrencyCategory)("softCurrenciesCategory", softCurrenciesCategory)(
      "hardCurrenciesCategory", hardCurrenciesCategory)("tokenCurrenciesCategory", tokenCurrenciesCategory)(
      "dailyDropCategory", dailyDropCategory)("uniteClothesCategory", uniteClothesCategory)(
      "rarityDefaultColor", rarityDefaultColor)("rarityColors", rarityColors)("currencies", currencies)(
      "podiumSpawnDistance", podiumSpawnDistance);
}

}  // namespace shop
