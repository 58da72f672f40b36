#pragma once

#include "game/core/forward.h"

namespace core {

// Not built yet: the session has no clock.
class SessionTimerProvider {
 public:
  void UpdateFrame() {}
};

}  // namespace core
