#pragma once
// Where things lie on the page of upgrades. Units.

#include "game/core/screens/windows/page.h"

namespace pets {

struct UpgradePagePlan {
  static constexpr float kVariant = 192, kVariantHeight = 152;  // the cards beside the tabs
  static constexpr float kStep = 152;                           // the cards on the road
  static constexpr float kRoad = kStep + 16 + 60 + 24 + 32;
  static constexpr float kAboveRoad = kRoad + 20;
  static constexpr engine::Padding kTaken{core::PagePlan::kBesideTabs + kVariant, core::PagePlan::kHead,
                                          core::PagePlan::kAct + core::PagePlan::kEdge, kRoad};
};

}  // namespace pets
