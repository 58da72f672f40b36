#include "game/shop/catalogue/shop_provider.h"

#include <algorithm>

#include "game/shop/catalogue/shop_data.h"

namespace shop {

engine::Color ShopProvider::GetRarityColor(state::ItemRarity rarity) const {
  auto found = std::ranges::find(_data->rarityColors, rarity, &RarityColor::rarity);
  return found == _data->rarityColors.end() ? _data->rarityDefaultColor : found->color;
}

}  // namespace shop
