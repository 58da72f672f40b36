#pragma once
// One tab of the wardrobe as it is shown: a category of pieces, or all outfits.

#include <vector>

#include "game/core/assets/icon_source.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace skins {

class CategoryData;
class SkinCatalogData;

struct ShopItemData {
  core::IconSource Icon;
  int Price = 0;
  bool IsSecret = false;
  const engine::Asset* Content = nullptr;  // a SkinElement or a SkinKit
  core::CurrencyType Currency = core::CurrencyType::Soft;
};

class CategoryDataProvider {
 public:
  CategoryDataProvider(const CategoryData& category, const SkinProvider& provider);
  CategoryDataProvider(const SkinCatalogData& catalog, const SkinProvider& provider);

  const core::SpriteReference& GetIcon() const { return _icon; }
  // Secret pieces that are still locked come last; of the outfits, those that are owned come first.
  std::vector<ShopItemData> GetItems() const;

 private:
  std::vector<ShopItemData> GetPieces() const;
  std::vector<ShopItemData> GetKits() const;

  const CategoryData* _category = nullptr;
  const SkinCatalogData* _catalog = nullptr;
  const SkinProvider* _provider;
  core::SpriteReference _icon;
};

}  // namespace skins
