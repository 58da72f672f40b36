#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace world {

// Not built yet: the cells in which the world is loaded around the player.
class WorldSettings : public engine::Asset {
 public:
  float preloadingExpiration = 30;  // seconds for which cells loaded ahead are kept
  void Fields(engine::Archive& a) override;
};

}  // namespace world
