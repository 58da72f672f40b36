#pragma once

#include "engine/scene/component.h"
#include "engine/scene/node.h"

namespace player {

// Brings the player back to a fixed place, healed. For scenes to bind to.
class PlayerRespawn : public engine::Component {
 public:
  engine::Ref<engine::Node> respawnPosition;
  void RespawnPlayer();
};

}  // namespace player
