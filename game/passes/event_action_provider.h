#pragma once

#include "game/core/base/forward.h"

namespace passes {

// Not built yet: no event counts towards a pass.
class EventActionProvider {
 public:
  explicit EventActionProvider(EventActionServiceData*) {}
};

}  // namespace passes
