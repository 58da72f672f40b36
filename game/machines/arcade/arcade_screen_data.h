#pragma once

#include "game/core/screens/windows/base_screen_data.h"

namespace machines {

struct ArcadeScreenData : core::BaseScreenData {
  ArcadeScreenData() = default;
  explicit ArcadeScreenData(const char* placement) { PlacementId = placement; }
};

}  // namespace machines
