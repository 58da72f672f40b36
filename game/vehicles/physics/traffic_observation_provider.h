#pragma once

#include "game/core/base/forward.h"

namespace player {
class PlayerHandler;
}

namespace vehicles {

// Not built yet: nothing observes the traffic around the player.
class TrafficObservationProvider {
 public:
  void Initialize() {}
  void SetPlayer(player::PlayerHandler*) {}
  void RemovePlayer(player::PlayerHandler*) {}
  void InvalidateSharedShapes() {}
  void Dispose() {}
};

}  // namespace vehicles
