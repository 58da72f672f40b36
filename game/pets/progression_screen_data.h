#pragma once

#include <string>

#include "game/core/base/enums.h"

namespace pets {

// Asks for the screen of a progression tree.
struct ProgressionScreenData {
  std::string PlacementId;  // where it was asked for
  core::ProgressionTypes ProgressionType = core::ProgressionTypes::None;
};

}  // namespace pets
