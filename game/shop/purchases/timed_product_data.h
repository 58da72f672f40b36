#pragma once

#include <vector>

#include "engine/content/asset.h"
#include "game/core/assets/icon_source.h"
#include "game/core/base/forward.h"

namespace shop {

// One thing that a free drop may bring.
struct TimedProductLotData {
  state::PurchasableObject* mainItem = nullptr;
  float dropChanceValue = 1;  // weight among the others
  float DropChangeValue() const { return dropChanceValue; }
  core::IconSource Icon() const;
  void Fields(engine::Archive& a);
};

class TimedProductData : public engine::Asset {
 public:
  ProductItemData* product = nullptr;
  std::vector<TimedProductLotData> lots;
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace shop
