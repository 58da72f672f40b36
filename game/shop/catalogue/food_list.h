#pragma once

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace shop {

class FoodItem : public engine::Asset {
 public:
  core::WordIDs title = core::kEmptyWord;
  core::SpriteReference sprite;
  int price = 0;  // money
  core::EffectName healEffect = core::EffectName::None;
  int healAmount = 0;  // hit points

  std::string Title() const;
  std::string Description() const;
  void Fields(engine::Archive& a) override;
};

class FoodList : public engine::Asset {
 public:
  std::vector<FoodItem*> products;
  std::vector<ProductItemData*> shopProducts;
  const std::vector<FoodItem*>& GetProducts() const { return products; }
  const std::vector<ProductItemData*>& GetShopProducts() const { return shopProducts; }
  void Fields(engine::Archive& a) override;
};

}  // namespace shop
