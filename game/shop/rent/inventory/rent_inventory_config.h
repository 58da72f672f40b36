#pragma once
// What the inventory lends. What is premium or sold only does not belong into its lists.

#include <vector>

#include "engine/content/asset.h"
#include "engine/data/enum.h"
#include "game/core/base/forward.h"

namespace shop {

ENGINE_ENUM(RentInventoryType, None, Vehicles, Weapons, Pets);

class RentInventoryCategoryConfig : public engine::Asset {
 public:
  RentInventoryType Type = RentInventoryType::Vehicles;
  core::WordIDs Title = core::kEmptyWord, MyItemsTitle = core::kEmptyWord, ItemsEmptyTitle = core::kEmptyWord,
                RentItemsTitle = core::kEmptyWord, BuyButtonTitle = core::kEmptyWord;
  bool BuyButtonEnabled = true;
  core::SpriteReference Icon, RentIcon;
  std::vector<RentInventoryCategoryConfig*> Subcategories;  // more to lend
  std::vector<state::ItemObject*> Items;
  std::vector<core::UnitSettings*> UnitsSettings;
  void Fields(engine::Archive& a) override;
};

class RentInventoryConfig : public engine::Asset {
 public:
  RentInventoryCategoryConfig* VehiclesCategory = nullptr;
  RentInventoryCategoryConfig* WeaponsCategory = nullptr;
  RentInventoryCategoryConfig* PetsCategory = nullptr;
  void Fields(engine::Archive& a) override;
};

}  // namespace shop
