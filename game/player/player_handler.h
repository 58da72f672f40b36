#pragma once

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "engine/math/vec.h"

namespace player {

class PlayerRespawnPoint;

// Not built yet: there is no player to be moved, only the news of it.
class PlayerHandler : public engine::Tracked {
 public:
  engine::Event<engine::Vec3> OnPlayerTeleportedEvent;
  void Respawn(PlayerRespawnPoint& point);
  // Done when the player wears his skin.
  engine::Task<> SkinSyncTask() { return engine::Task<>::Done(); }
};

}  // namespace player
