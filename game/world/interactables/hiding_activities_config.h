#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace world {

// Not built yet: the force fields over places that a profile level unlocks.
class HidingActivitiesConfig : public engine::Asset {
 public:
  core::MaterialReference LockedMaterial;
  void Fields(engine::Archive& a) override;
};

}  // namespace world
