#include "game/shop/gifts/gift_day_item.h"

#include <algorithm>

#include "engine/data/archive.h"
#include "game/core/text/ln.h"
#include "game/core/text/strings.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/skins/characters/i_skin_data.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(shop::GiftDayItem);
ENGINE_ASSET(shop::GiftPickupItem);

namespace shop {

using core::Strings;
using state::ConsumableType;

static bool IsOf(const DayContent& content, ConsumableType type) {
  auto* item = dynamic_cast<const state::ConsumableObject*>(content.item);
  return item && item->consumableType == type;
}

state::ItemObject* DayContent::AsItem() const { return dynamic_cast<state::ItemObject*>(item); }
void DayContent::Fields(engine::Archive& a) {
  a("item", item, engine::MayBeMissing)("count", count, engine::AtLeast(1));
}

std::unique_ptr<GiftDayItem> GiftDayItem::Create(std::string name, std::vector<DayContent> contents) {
  auto gift = std::make_unique<GiftDayItem>();
  gift->_name = std::move(name);
  gift->items = std::move(contents);
  return gift;
}
std::unique_ptr<GiftDayItem> GiftDayItem::CreateDisplay(std::string name, core::IconSource icon,
                                                        core::WordIDs description, int descriptionCount,
                                                        std::vector<DayContent> contents) {
  auto gift = Create(std::move(name), std::move(contents));
  gift->_displayIcon = std::move(icon);
  gift->description = description;
  gift->descriptionCount = descriptionCount;
  return gift;
}

std::string GiftDayItem::Description() const {
  std::string title = core::Ln::Get(description);
  return descriptionCount >= 1 ? title + " " + Strings::GetXMultiplier(descriptionCount) : title;
}
std::string GiftDayItem::CountOrDescription() const {
  return descriptionCount >= 1 ? Strings::GetPositiveSignedCount(descriptionCount)
                               : core::Ln::Get(description);
}

bool GiftDayItem::IsSkin() const {
  return std::ranges::any_of(items, [](const DayContent& content) {
    return dynamic_cast<const skins::ISkinData*>(content.item) != nullptr;
  });
}
int64_t GiftDayItem::GetConsumableCount(ConsumableType type) const {
  int64_t sum = 0;
  for (const DayContent& content : items) sum += IsOf(content, type) ? content.count : 0;
  return sum;
}
void GiftDayItem::SetConsumableCount(int count, ConsumableType type) {
  auto first = std::ranges::find_if(items, [&](const DayContent& content) { return IsOf(content, type); });
  if (first != items.end()) first->SetCount(count);
}
state::ItemObject* GiftDayItem::GetConsumable(ConsumableType type) const {
  auto first = std::ranges::find_if(items, [&](const DayContent& content) { return IsOf(content, type); });
  return first == items.end() ? nullptr : first->AsItem();
}
int64_t GiftDayItem::GetMoneyValue() const { return GetConsumableCount(ConsumableType::Money); }
void GiftDayItem::SetMoneyValue(int count) { SetConsumableCount(count, ConsumableType::Money); }
int64_t GiftDayItem::GetGoldValue() const { return GetConsumableCount(ConsumableType::Gold); }
void GiftDayItem::SetGoldValue(int count) { SetConsumableCount(count, ConsumableType::Gold); }
int64_t GiftDayItem::GetTokenValue() const { return GetConsumableCount(ConsumableType::Token); }
int64_t GiftDayItem::GetResourceValue() const {
  return std::max({GetMoneyValue(), GetGoldValue(), GetTokenValue()});
}
core::IconSource GiftDayItem::GetResourceIcon() const {
  for (ConsumableType type : {ConsumableType::Gold, ConsumableType::Money, ConsumableType::Token}) {
    if (GetConsumableCount(type) >= 1) return GetConsumable(type)->Icon();
  }
  return {};
}

bool GiftDayItem::TryGetWeaponCompanion(state::ItemObject*& companion, int& count) const {
  companion = nullptr, count = 0;
  const state::WeaponObject* weapon = nullptr;
  const DayContent* found = nullptr;
  for (const DayContent& content : items) {
    if (!weapon) weapon = dynamic_cast<const state::WeaponObject*>(content.item);
  }
  if (!weapon) return false;
  for (const DayContent& content : items) {
    if (!found && weapon->ammunitionType && content.item == weapon->ammunitionType) found = &content;
  }
  if (!found) {
    auto isConsumable = [](const DayContent& content) {
      return dynamic_cast<const state::ConsumableObject*>(content.item) != nullptr;
    };
    if (std::ranges::count_if(items, isConsumable) != 1) return false;
    found = &*std::ranges::find_if(items, isConsumable);
  }
  companion = found->AsItem(), count = found->count;
  return true;
}

void GiftDayItem::Fields(engine::Archive& a) {
  a("iconRef", iconRef, engine::MayBeMissing)("description", description)(
      "descriptionCount", descriptionCount)("items", items)("presentFullScreen", presentFullScreen)(
      "nearbyPedestrians", nearbyPedestrians);
}
void GiftDayItem::Check(const std::function<void(std::string)>& report) const {
  if (items.empty()) report("items: it gives nothing");
  for (const DayContent& content : items) {
    if (!content.AsItem() && !dynamic_cast<const skins::ISkinData*>(content.item) &&
        !dynamic_cast<const ProductItemData*>(content.item))
      report("A line has no item, clothing or product to give.");
    if (content.count < 1) report("A line's count must be at least 1.");
  }
}
void GiftPickupItem::Fields(engine::Archive& a) { a("item", item, engine::MayBeMissing)("gift", gift); }
void GiftPickupItem::Check(const std::function<void(std::string)>& report) const {
  if (!gift) report("It holds no gift.");
}

}  // namespace shop
