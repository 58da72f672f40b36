/*
 * Passes the fields of the food assets to the archive and asks Ln for their texts at each call, so
 * no text is kept here.
 */
#include "game/core/food_list.h"

#include "engine/data/archive.h"
#include "game/core/ln.h"
#include "game/core/word_ids.h"
#include "game/shop/shop_data.h"

ENGINE_ASSET(core::FoodItem);
ENGINE_ASSET(core::FoodList);

namespace core {

void FoodItem::Fields(engine::Archive& a) {
  a("title", title)("sprite", sprite)("price", price)("healEffect", healEffect)("healAmount", healAmount);
}
void FoodList::Fields(engine::Archive& a) { a("products", products)("shopProducts", shopProducts); }

std::string FoodItem::Title() const { return Ln::Get(title); }
// The amount goes along as an argument for the text.
std::string FoodItem::Description() const { return Ln::Get(WordIDs::food_restore, healAmount); }

}  // namespace core
