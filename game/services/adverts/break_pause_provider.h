#pragma once

#include "engine/data/enum.h"
#include "game/core/base/forward.h"

namespace services {

ENGINE_ENUM(BreakMode, Rewarded, Instant);

// Not built yet: no advert is announced by a countdown, as none is shown.
class BreakPauseProvider {
 public:
  explicit BreakPauseProvider(BreakPauseServiceData*) {}
  void SetMode(BreakMode mode) { (void)mode; }
};

}  // namespace services
