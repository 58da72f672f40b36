#pragma once

#include "game/core/forward.h"

namespace vehicles {

// Not built yet: nothing observes the traffic around the player.
class TrafficObservationProvider {
 public:
  void Initialize() {}
  void Dispose() {}
};

}  // namespace vehicles
