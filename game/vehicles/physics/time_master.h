#pragma once

#include "engine/base/clock.h"
#include "engine/engine.h"

namespace vehicles {

// Not built yet: the vehicles' own sub-steps. Only the step of the whole physics is set.
class TimeMaster {
 public:
  static void SetInitialFixedTime(float seconds) { engine::TheClock().SetFixedDeltaTime(seconds); }
};

}  // namespace vehicles
