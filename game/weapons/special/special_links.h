#pragma once

#include "game/core/base/forward.h"

namespace npc {
class SpawnManager;
}
namespace player {
class PlayerHandler;
}
namespace scene {
class DamageHandler;
}

namespace weapons {

// What the handlers of the special weapons work with. The damage handler owns them.
struct SpecialLinks {
  scene::DamageHandler& damageHandler;
  player::PlayerHandler& playerHandler;
  npc::SpawnManager& spawnManager;
  const FunGunsManagerData& data;
  const scene::DamageManagerData& damageData;  // for its channel of effects
};

}  // namespace weapons
