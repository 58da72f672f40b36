#pragma once

#include <string>

namespace pets {

// Not built yet: the tracks beside the pet's.
enum class ProgressionTypes { Pet };

struct ProgressionScreenData {
  std::string PlacementId;  // where the player has asked for it
  ProgressionTypes ProgressionType = ProgressionTypes::Pet;
};

}  // namespace pets
