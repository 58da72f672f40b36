#include "game/player/player_handler.h"

#include "engine/scene/node.h"
#include "game/player/player_respawn_point.h"

namespace player {

void PlayerHandler::Respawn(PlayerRespawnPoint& point) {
  OnPlayerTeleportedEvent(point.GetNode().Position());
}

}  // namespace player
