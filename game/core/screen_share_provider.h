#pragma once

#include "game/core/forward.h"

namespace core {

// Not built yet: no screenshots are made.
class ScreenShareProvider {
 public:
  explicit ScreenShareProvider(MediaServiceData*) {}
};

}  // namespace core
