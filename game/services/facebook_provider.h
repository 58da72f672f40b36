#pragma once

#include "game/core/base/forward.h"

namespace services {

class FacebookServiceComponent;

// Not built yet: no social network is told of anything.
class FacebookProvider {
 public:
  explicit FacebookProvider(FacebookServiceComponent*) {}
  void Initialize() {}
};

}  // namespace services
