#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/async/task.h"
#include "engine/content/asset.h"
#include "engine/math/vec.h"
#include "game/core/assets/i_resource_loader.h"
#include "game/core/base/forward.h"

namespace state {

using ModelLoader = std::unique_ptr<core::IResourceLoader<engine::Node>>;

// How an item stands on the preview stage.
struct PreviewPositionOverride {
  bool enabled = false;
  engine::Vec3 position;
  void Fields(engine::Archive& a);
};
struct PreviewCameraOverride {
  bool enabled = false;
  engine::Vec3 positionOffset;
  float distanceOffset = 0;  // metres
  void Fields(engine::Archive& a);
};
struct PreviewData {
  core::TemplateReference model;     // ready from the start
  core::TemplateReference modelRef;  // loaded when it is needed; wins when set
  engine::Vec3 modelRotationOffset;  // degrees
  engine::Vec3 modelPositionOffset;
  PreviewPositionOverride pedestalModelPositionOverride;
  PreviewCameraOverride pedestalCameraOverride;
  engine::Vec3 cameraPositionOffset;
  float cameraDistanceOffset = 0;  // metres

  bool HasModelReference() const { return modelRef.IsValid(); }
  bool HasModel() const { return HasModelReference() || model.IsValid(); }
  // The pedestal may have values of its own.
  engine::Vec3 GetModelPositionOffset(bool usePedestalOverride) const;
  engine::Vec3 GetCameraPositionOffset(bool usePedestalOverride) const;
  float GetCameraDistanceOffset(bool usePedestalOverride) const;
  // Null, and no loader, when there is no model. Release the loader to take the model away.
  engine::Task<engine::Node*> InstantiateModelAsync(engine::Node* parent, ModelLoader& loader) const;

  void Fields(engine::Archive& a);
};

struct InventoryToUnit {
  ItemObject* item = nullptr;
  core::UnitSettings* unit = nullptr;
  void Fields(engine::Archive& a);
};
struct InventoryToPurchasable {
  ItemObject* item = nullptr;
  PurchasableObject* purchasable = nullptr;
  void Fields(engine::Archive& a);
};
struct InventoryToProductItem {
  ItemObject* item = nullptr;
  shop::ProductItemData* product = nullptr;
  void Fields(engine::Archive& a);
};
struct PurchasableToFood {
  PurchasableObject* purchasable = nullptr;
  shop::FoodItem* food = nullptr;
  void Fields(engine::Archive& a);
};
struct InventoryToPreview {
  ItemObject* item = nullptr;
  PreviewData preview;
  void Fields(engine::Archive& a);
};
struct UnitPreview {
  core::UnitSettings* unit = nullptr;
  PreviewData preview;
  void Fields(engine::Archive& a);
};

// What else belongs to an item.
class InventoryMapperData : public engine::Asset {
 public:
  std::vector<InventoryToUnit> purchasesMap;  // the vehicle, pet or robot that it brings
  std::vector<InventoryToPurchasable> ammoPurchasesMap;
  std::vector<InventoryToProductItem> productsMap;
  std::vector<PurchasableToFood> foodsMap;
  std::vector<skins::SkinKit*> skinKitPurchasesMap;
  std::vector<SkinObject*> skins;
  std::vector<InventoryToPreview> previewModels;
  std::vector<std::string> UnitNameIgnoreWords;
  std::vector<UnitPreview> UnitPreviewMap;

  void Check(const std::function<void(std::string)>& report) const override;
  void Fields(engine::Archive& a) override;
};

}  // namespace state
