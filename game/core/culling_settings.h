#pragma once

#include <vector>

#include "engine/content/asset.h"
#include "game/core/enums.h"
#include "game/core/forward.h"

namespace core {

// Switches a world object off when it is far away or at the wrong time of day.
class AutoCullingSettings : public engine::Asset {
 public:
  CullerType cullerType = CullerType::None;
  float distance = 0;                       // metres
  std::vector<DayPeriod> activeDayPeriods;  // empty: always
  void Fields(engine::Archive& a) override;
};

}  // namespace core
