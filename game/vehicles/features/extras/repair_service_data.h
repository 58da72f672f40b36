#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace vehicles {

class RepairServiceData : public engine::Asset {
 public:
  bool RepairServiceEnabled = true;
  float PercentageHealthsToTrigger = 0.3f;  // 0 to 1: offered at or below
  void Fields(engine::Archive& a) override;
};

}  // namespace vehicles
