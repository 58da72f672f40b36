#pragma once

#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace world {

// Switches a world object off when it is far away or at the wrong time of day.
class AutoCullingSettings : public engine::Asset {
 public:
  core::CullerType cullerType = core::CullerType::None;
  float distance = 0;                             // metres
  std::vector<core::DayPeriod> activeDayPeriods;  // empty: always
  void Fields(engine::Archive& a) override;
};

}  // namespace world
