#pragma once

#include "game/core/forward.h"

namespace core {

// Not built yet: no community page opens.
class MediaProvider {
 public:
  explicit MediaProvider(MediaServiceData*) {}
};

}  // namespace core
