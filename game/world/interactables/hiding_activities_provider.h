#pragma once

#include "game/core/base/forward.h"

namespace world {

// Not built yet: activities of locked features are not hidden.
class HidingActivitiesProvider {
 public:
  explicit HidingActivitiesProvider(profile::ProfileLevelingProvider&) {}
};

}  // namespace world
