#include "game/shop/rent/inventory/rent_inventory_config.h"

#include "engine/data/archive.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(shop::RentInventoryCategoryConfig);
ENGINE_ASSET(shop::RentInventoryConfig);

namespace shop {

void RentInventoryCategoryConfig::Fields(engine::Archive& a) {
  a("Type", Type)("Title", Title)("MyItemsTitle", MyItemsTitle)("ItemsEmptyTitle", ItemsEmptyTitle)(
      "RentItemsTitle", RentItemsTitle)("BuyButtonTitle", BuyButtonTitle)(
      "BuyButtonEnabled", BuyButtonEnabled)("Icon", Icon)("RentIcon", RentIcon, engine::MayBeMissing)(
      "Subcategories", Subcategories)("Items", Items)("UnitsSettings", UnitsSettings);
}
void RentInventoryConfig::Fields(engine::Archive& a) {
  a("VehiclesCategory", VehiclesCategory)("WeaponsCategory", WeaponsCategory)("PetsCategory", PetsCategory);
}

}  // namespace shop
