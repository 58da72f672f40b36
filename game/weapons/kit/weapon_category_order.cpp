/*
 * Picks what can be held in first person out of the inventory slots and sorts it by the numeric
 * order of the category enum, not by Grid.
 */
#include "game/weapons/kit/weapon_category_order.h"

#include <algorithm>

#include "game/state/inventory/inventory_object.h"
#include "game/state/inventory/items.h"

namespace weapons {

WeaponCategory WeaponCategoryOrder::Normalize(WeaponCategory category) {
  return category == WeaponCategory::None ? WeaponCategory::Special : category;
}

WeaponCategory WeaponCategoryOrder::Get(const state::ItemObject* item) {
  auto* weapon = dynamic_cast<const state::WeaponObject*>(item);
  return Normalize(weapon ? weapon->weaponCategory : WeaponCategory::None);
}

void WeaponCategoryOrder::FillFirstPersonItems(
    const std::vector<std::shared_ptr<state::InventorySlot>>& slots,
    std::vector<state::ItemObject*>& result) {
  result.clear();
  for (const auto& slot : slots) {
    if (slot->Item->isFirstPersonItem) result.push_back(slot->Item);
  }
  InsertionSortByCategory(result);
}

void WeaponCategoryOrder::InsertionSortByCategory(std::vector<state::ItemObject*>& items) {
  for (auto next = items.begin(); next != items.end(); ++next) {
    // What stands before next is sorted already. upper_bound finds the place behind its equals,
    // which keeps their order, and the rotation moves the item there: for hand, pistol the pistol
    // goes to the front.
    std::rotate(std::ranges::upper_bound(items.begin(), next, Get(*next), {}, Get), next, next + 1);
  }
}

}  // namespace weapons
