/*
 * Describes food with its price and healing, and the list that holds it. A FoodItem keeps a word
 * id and gets its title from it on request. A FoodList keeps plain pointers and frees none of
 * them; its getters return references that last as long as the list.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/enums.h"
#include "game/core/forward.h"

namespace core {

class FoodItem : public engine::Asset {
 public:
  WordIDs title = kEmptyWord;
  SpriteReference sprite;
  int price = 0;  // money
  EffectName healEffect = EffectName::None;
  int healAmount = 0;  // hit points

  std::string Title() const;
  std::string Description() const;
  void Fields(engine::Archive& a) override;
};

class FoodList : public engine::Asset {
 public:
  std::vector<FoodItem*> products;
  std::vector<shop::ProductItemData*> shopProducts;
  const std::vector<FoodItem*>& GetProducts() const { return products; }
  const std::vector<shop::ProductItemData*>& GetShopProducts() const { return shopProducts; }
  void Fields(engine::Archive& a) override;
};

}  // namespace core
