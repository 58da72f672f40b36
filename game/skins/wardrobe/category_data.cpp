/*
 * Reads a wardrobe tab and its items from content, and checks them for mistakes.
 */
#include "game/skins/wardrobe/category_data.h"

#include "engine/data/archive.h"

ENGINE_ASSET(skins::CategoryData);

namespace skins {

void ItemData::Fields(engine::Archive& a) {
  a("iconRef", iconRef)("currency", currency)("price", price, engine::Price)("secret", secret)("content",
                                                                                               content);
}
void CategoryData::Fields(engine::Archive& a) { a("icon", icon)("items", items); }

// Reports and goes on, so one pass finds the faults of all the items. One item can be reported
// twice, for its missing content and for its currency.
void CategoryData::Check(const std::function<void(std::string)>& report) const {
  using core::CurrencyType;
  for (const ItemData& item : items) {
    if (!item.content) report("items: one has no content");
    if (item.currency != CurrencyType::Soft && item.currency != CurrencyType::Token &&
        item.currency != CurrencyType::Advert)
      report("items: a price can only be in Soft, Token or Advert");
  }
}

}  // namespace skins
