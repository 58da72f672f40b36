#include "game/shop/catalogue/food_list.h"

#include "engine/data/archive.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/shop/catalogue/shop_data.h"

ENGINE_ASSET(shop::FoodItem);
ENGINE_ASSET(shop::FoodList);

namespace shop {

void FoodItem::Fields(engine::Archive& a) {
  a("title", title)("sprite", sprite)("price", price, engine::Price)("healEffect", healEffect)(
      "healAmount", healAmount, engine::AtLeast(0));
}
void FoodList::Fields(engine::Archive& a) { a("products", products)("shopProducts", shopProducts); }

std::string FoodItem::Title() const { return core::Ln::Get(title); }
std::string FoodItem::Description() const { return core::Ln::Get(core::WordIDs::food_restore, healAmount); }

}  // namespace shop
