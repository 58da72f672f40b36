#pragma once
// The order in which the picker and the next-weapon button go through what the player can hold.

#include <array>
#include <memory>
#include <vector>

#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace weapons {

using core::WeaponCategory;

class WeaponCategoryOrder {
 public:
  static constexpr std::array<WeaponCategory, 9> Grid = {
      WeaponCategory::Pistol, WeaponCategory::Shotgun, WeaponCategory::Rifle,
      WeaponCategory::Sniper, WeaponCategory::Heavy,   WeaponCategory::Throwing,
      WeaponCategory::Cold,   WeaponCategory::Special, WeaponCategory::Hand};

  // What has no category, or is no weapon, counts as special.
  static WeaponCategory Normalize(WeaponCategory category);
  static WeaponCategory Get(const state::ItemObject* item);

  static void FillFirstPersonItems(const std::vector<std::shared_ptr<state::InventorySlot>>& slots,
                                   std::vector<state::ItemObject*>& result);
  // Items of one category keep their order.
  static void InsertionSortByCategory(std::vector<state::ItemObject*>& items);
};

}  // namespace weapons
