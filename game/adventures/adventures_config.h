#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace adventures {

// Not built yet: the biomes and their tasks.
class AdventuresConfig : public engine::Asset {
 public:
  float RespawnProtectionSeconds = 3;
  float EnemyHealthMultiplier = 3;
  float HiddenSpawnRadius = 12;  // metres
  void Fields(engine::Archive& a) override;
};

}  // namespace adventures
