#include "game/adventures/adventures_config.h"

#include "engine/data/archive.h"

ENGINE_ASSET(adventures::AdventuresConfig);

namespace adventures {

void AdventuresConfig::Fields(engine::Archive& a) {
  a("RespawnProtectionSeconds", RespawnProtectionSeconds)("EnemyHealthMultiplier", EnemyHealthMultiplier)(
      "HiddenSpawnRadius", HiddenSpawnRadius);
}

}  // namespace adventures
