#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace adventures {

// Not built yet: eggs, nests and the incubator.
class PetEggsConfig : public engine::Asset {
 public:
  float DiscoverDistance = 15;  // metres
  void Fields(engine::Archive& a) override;
};

}  // namespace adventures
