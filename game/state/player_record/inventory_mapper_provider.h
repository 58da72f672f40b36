#pragma once
// What else belongs to an item: the vehicle or pet that it brings, its ammunition, its place in the shop, its
// model on the preview stage. Every look-up gives null when there is nothing.

#include <string>
#include <unordered_map>
#include <vector>

#include "game/core/base/forward.h"

namespace engine {
class Asset;
}

namespace state {

struct PreviewData;
struct UnitPreview;

class InventoryMapperProvider {
 public:
  // Throws when a unit, a kit's item or a skin is there twice.
  explicit InventoryMapperProvider(InventoryMapperData* data);

  core::UnitSettings* GetUnitSettingsByItemObject(const ItemObject* item) const;
  ItemObject* GetItemObjectByUnitSettings(const core::UnitSettings* unit) const;
  PurchasableObject* GetAmmoPurchasableObjectByItemObject(const ItemObject* item) const;
  shop::ProductItemData* GetProductItemDataByItemObject(const ItemObject* item) const;
  skins::SkinKit* GetSkinKitByItemObject(const ItemObject* item) const;
  SkinObject* GetSkinObjectBySkinContent(const engine::Asset* content) const;
  const PreviewData* GetPreviewDataByItemObject(const ItemObject* item) const;
  shop::FoodItem* GetFoodItemByPurchasableObject(const PurchasableObject* purchasable) const;

  const std::vector<UnitPreview>& GetUnitPreviewMap() const;
  // By the unit's plain name, see AdjustUnitName. False, and both null, when there is none.
  bool GetUnitPreview(const std::string& unitName, const PreviewData*& preview,
                      core::UnitSettings*& unit) const;
  // Without the words that only designers need in it.
  std::string AdjustUnitName(std::string name) const;

 private:
  const InventoryMapperData& _data;
  std::unordered_map<const ItemObject*, skins::SkinKit*> _skinKits;
  std::unordered_map<const core::UnitSettings*, ItemObject*> _unitItems;
  std::unordered_map<const engine::Asset*, SkinObject*> _skinObjects;
};

}  // namespace state
