#include "game/shop/purchases/timed_product_data.h"

#include "engine/data/archive.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(shop::TimedProductData);

namespace shop {

core::IconSource TimedProductLotData::Icon() const {
  return mainItem ? mainItem->Icon() : core::IconSource();
}
void TimedProductLotData::Fields(engine::Archive& a) {
  a("mainItem", mainItem)("dropChanceValue", dropChanceValue);
}
void TimedProductData::Fields(engine::Archive& a) { a("product", product)("lots", lots); }
void TimedProductData::Check(const std::function<void(std::string)>& report) const {
  if (!product) report("It has no product.");
  if (lots.empty()) report("A drop needs lots.");
  for (const TimedProductLotData& lot : lots) {
    if (!lot.mainItem) report("A lot has no mainItem.");
    if (!(lot.dropChanceValue > 0)) report("A lot's dropChanceValue must be above 0.");
  }
}

}  // namespace shop
