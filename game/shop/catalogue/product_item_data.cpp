#include "game/shop/catalogue/product_item_data.h"

#include "engine/content/content.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "game/core/text/ln.h"
#include "game/shop/purchases/timed_product_data.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(shop::OfferItemData);
ENGINE_ASSET(shop::ProductTimerData);
ENGINE_ASSET(shop::ProductItemData);

namespace shop {

using core::Ln;

void ProductLotData::Fields(engine::Archive& a) {
  a("mainItem", mainItem)("extraItem", extraItem, engine::MayBeMissing)("hidden", hidden);
}
core::WordIDs ProductLotData::TitleID() const { return mainItem ? mainItem->Title() : core::kEmptyWord; }
std::string ProductLotData::Title() const { return Ln::Get(TitleID()); }
core::IconSource ProductLotData::Icon() const { return mainItem ? mainItem->Icon() : core::IconSource(); }

void GradientDesign::Fields(engine::Archive& a) {
  a("direction", direction)("leftColor", leftColor)("rightColor", rightColor)("offset", offset);
}

void OfferItemData::Fields(engine::Archive& a) {
  a("title", title)("description", description)("sprite", sprite)("valuePercent", valuePercent)(
      "isPopular", isPopular)("discount", discount, engine::Between(0, 100))(
      "showDiscountRaw", showDiscountRaw)("mainProductItem", mainProductItem, engine::MayBeMissing)(
      "cover", cover, engine::MayBeMissing)("inWorldPreviews", inWorldPreviews)("theme", theme)("tag", tag)(
      "actionButtonDesign", actionButtonDesign);
}
std::string OfferItemData::Title() const { return Ln::Get(title); }
std::string OfferItemData::Description() const { return Ln::Get(description); }
std::string OfferItemData::Theme() const { return Ln::Get(theme); }
std::string OfferItemData::Tag() const { return Ln::Get(tag); }

void ProductTimerData::Fields(engine::Archive& a) {
  constexpr int kWeek = 604800;  // s
  a("id", id)("cooldown", cooldown, engine::Between(0, kWeek))("limitPerDay", limitPerDay,
                                                               engine::AtLeast(0));
}

void ProductItemData::Fields(engine::Archive& a) {
  a("currency", currency)("timedProductData", timedProductData, engine::MayBeMissing)(
      "price", price, engine::AtLeast(0))("discount", discount)("showDiscountRaw", showDiscountRaw)(
      "isNew", isNew)("isSecret", isSecret)("isOwnedVisible", isOwnedVisible)(
      "productTimer", productTimer, engine::MayBeMissing)("rewardsUnlockCount", rewardsUnlockCount,
                                                          engine::AtLeast(0))(
      "iconOverrideRef", iconOverrideRef, engine::MayBeMissing)("titleOverride", titleOverride)(
      "rarityOverride", rarityOverride)("offer", offer, engine::MayBeMissing)("lots", lots)(
      "singleOfferScreenOverride", singleOfferScreenOverride, engine::MayBeMissing)(
      "expiresHours", expiresHours, engine::AtLeast(0))("maxShowsPerSession", maxShowsPerSession)(
      "hideAfterPurchase", hideAfterPurchase);
}
std::string ProductItemData::Title() const {
  if (titleOverride != core::kEmptyWord) return Ln::Get(titleOverride);
  return lots.empty() ? Ln::Get(core::kEmptyWord) : lots.front().Title();
}
core::IconSource ProductItemData::Icon() const {
  if (iconOverrideRef.IsValid()) return iconOverrideRef;
  return lots.empty() ? core::IconSource() : lots.front().Icon();
}
state::ItemRarity ProductItemData::Rarity() const {
  if (rarityOverride != state::ItemRarity::None) return rarityOverride;
  const state::PurchasableObject* first = lots.empty() ? nullptr : lots.front().mainItem;
  return first && first->item ? first->item->rarity : state::ItemRarity::None;
}
bool ProductItemData::IsLegendary() const { return Rarity() == state::ItemRarity::Legendary; }

void ProductItemData::Check(const std::function<void(std::string)>& report) const {
  if (currency == core::CurrencyType::Timed) {
    if (!timedProductData) report("A timed product needs timedProductData.");
    if (!productTimer) report("A timed product needs a productTimer, or it could be had without end.");
  } else if (lots.empty()) {
    report("The product grants nothing: it has no lots.");
  }
  const bool costsMoney = currency == core::CurrencyType::Soft || currency == core::CurrencyType::Token;
  if (costsMoney && price < 1) report("The price is missing.");
  if (discount < 0 || discount >= 100) report("The discount must lie between 0 and 100 percent.");
  if (!productTimer) return;
  for (const engine::Asset* asset : engine::TheContent().Loaded()) {
    const auto* other = dynamic_cast<const ProductTimerData*>(asset);
    if (other && other != productTimer && other->id == productTimer->id)
      report(other->Key() + " and " + productTimer->Key() + " have the same id " + other->id);
  }
}

}  // namespace shop
