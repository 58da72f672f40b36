#pragma once

#include "game/core/forward.h"

namespace services {

// Not built yet: no advert is announced by a countdown, as none is shown.
class BreakPauseProvider {
 public:
  explicit BreakPauseProvider(BreakPauseServiceData*) {}
};

}  // namespace services
