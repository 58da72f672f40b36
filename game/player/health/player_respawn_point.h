#pragma once
// A place where the player can come back into the world. The node's pose is the player's.

#include "engine/data/enum.h"
#include "engine/scene/component.h"

namespace core {
class WorldId;
}

namespace player {

ENGINE_ENUM(RespawnType, Prison, Hospital, Home, MilitaryBase, Airport);

class PlayerRespawnPoint : public engine::Component {
 public:
  RespawnType respawnType = RespawnType::Prison;
  core::WorldId* spawnId = nullptr;  // by which a save finds the place again
};

}  // namespace player
