#pragma once

#include <string>
#include <utility>

#include "game/core/base/enums.h"
#include "game/core/screens/windows/base_screen_data.h"

namespace pets {

class ProgressionVariant;

// Asks for the screen of the upgrades, at one of its trees or, with None, at its first page.
struct ProgressionScreenData : core::BaseScreenData {
  ProgressionScreenData() = default;
  ProgressionScreenData(std::string placement, core::ProgressionTypes type) : ProgressionType(type) {
    PlacementId = std::move(placement);
  }
  core::ProgressionTypes ProgressionType = core::ProgressionTypes::None;
};

// Why the page that sells tokens is open.
struct PurchaseData {
  std::string Placement;
  int Price = 0;  // tokens, of the step that he came from
  const ProgressionVariant* Variant = nullptr;
  int StepIndex = 0;
  bool ShowWarning = false;  // while he has fewer than the price
};

}  // namespace pets
