#include "game/state/player_record/inventory_mapper_data.h"

#include <set>

#include "engine/data/archive.h"
#include "engine/engine.h"
#include "game/core/assets/local_asset_go_reference_creator.h"
#include "game/core/assets/local_memory_go_asset_creator.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/shop/catalogue/food_list.h"
#include "game/shop/catalogue/shop_data.h"
#include "game/skins/characters/skin_service_data.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(state::InventoryMapperData);

namespace state {

void PreviewPositionOverride::Fields(engine::Archive& a) { a("enabled", enabled)("position", position); }
void PreviewCameraOverride::Fields(engine::Archive& a) {
  a("enabled", enabled)("positionOffset", positionOffset)("distanceOffset", distanceOffset);
}
void PreviewData::Fields(engine::Archive& a) {
  a("model", model, engine::MayBeMissing)("modelRef", modelRef, engine::MayBeMissing)(
      "modelRotationOffset", modelRotationOffset)("modelPositionOffset", modelPositionOffset)(
      "pedestalModelPositionOverride", pedestalModelPositionOverride)(
      "pedestalCameraOverride", pedestalCameraOverride)("cameraPositionOffset", cameraPositionOffset)(
      "cameraDistanceOffset", cameraDistanceOffset);
}
engine::Vec3 PreviewData::GetModelPositionOffset(bool usePedestalOverride) const {
  const PreviewPositionOverride& pedestal = pedestalModelPositionOverride;
  return usePedestalOverride && pedestal.enabled ? pedestal.position : modelPositionOffset;
}
engine::Vec3 PreviewData::GetCameraPositionOffset(bool usePedestalOverride) const {
  const PreviewCameraOverride& pedestal = pedestalCameraOverride;
  return usePedestalOverride && pedestal.enabled ? pedestal.positionOffset : cameraPositionOffset;
}
float PreviewData::GetCameraDistanceOffset(bool usePedestalOverride) const {
  const PreviewCameraOverride& pedestal = pedestalCameraOverride;
  return usePedestalOverride && pedestal.enabled ? pedestal.distanceOffset : cameraDistanceOffset;
}
engine::Task<engine::Node*> PreviewData::InstantiateModelAsync(engine::Node* parent,
                                                               ModelLoader& loader) const {
  loader.reset();
  engine::Placement placement;
  placement.parent = parent;
  if (HasModelReference()) {
    auto creator = std::make_unique<core::LocalAssetGOReferenceCreator>(modelRef);
    auto task = creator->InstantiateAsync(placement);
    loader = std::move(creator);
    return task;
  }
  auto* source = engine::TheContent().Find<engine::Template>(model.key);
  if (!source) return engine::Task<engine::Node*>::Done(nullptr);
  auto creator = std::make_unique<core::LocalMemoryGOAssetCreator>(*source);
  engine::Node* made = creator->Instantiate(placement);
  loader = std::move(creator);
  return engine::Task<engine::Node*>::Done(made);
}
void InventoryToUnit::Fields(engine::Archive& a) { a("item", item)("unit", unit); }
void InventoryToPurchasable::Fields(engine::Archive& a) { a("item", item)("purchasable", purchasable); }
void InventoryToProductItem::Fields(engine::Archive& a) { a("item", item)("product", product); }
void PurchasableToFood::Fields(engine::Archive& a) { a("purchasable", purchasable)("food", food); }
void InventoryToPreview::Fields(engine::Archive& a) { a("item", item)("preview", preview); }
void UnitPreview::Fields(engine::Archive& a) { a("unit", unit)("preview", preview); }
void InventoryMapperData::Fields(engine::Archive& a) {
  a("purchasesMap", purchasesMap)("ammoPurchasesMap", ammoPurchasesMap)("productsMap", productsMap)(
      "foodsMap", foodsMap)("skinKitPurchasesMap", skinKitPurchasesMap)("skins", skins)(
      "previewModels", previewModels)("UnitNameIgnoreWords", UnitNameIgnoreWords)("UnitPreviewMap",
                                                                                  UnitPreviewMap);
}

// Each of these would end the start of the game.
void InventoryMapperData::Check(const std::function<void(std::string)>& report) const {
  std::set<const void*> seen;
  auto once = [&](const engine::Asset* asset, const char* where) {
    if (!asset) {
      report(std::string(where) + ": an entry is empty");
    } else if (!seen.insert(asset).second) {
      report(std::string(where) + ": " + asset->Key() + " is there twice");
    }
  };
  for (const skins::SkinKit* kit : skinKitPurchasesMap)
    once(kit ? kit->item : nullptr, "skinKitPurchasesMap");
  for (const InventoryToUnit& pair : purchasesMap) once(pair.unit, "purchasesMap");
  for (const InventoryToUnit& pair : purchasesMap) once(pair.item, "purchasesMap");
  seen.clear();
  for (const SkinObject* skin : skins) once(skin ? skin->content : nullptr, "skins");
}

}  // namespace state
