#pragma once

#include <string>

namespace machines {

struct ArcadeScreenData {
  std::string PlacementId;  // where the player has asked for it
};

}  // namespace machines
