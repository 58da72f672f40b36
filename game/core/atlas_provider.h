#pragma once

#include "engine/async/task.h"
#include "game/core/forward.h"

namespace core {

// Not built yet: sprites of atlases come without one.
class AtlasProvider {
 public:
  engine::Task<> Initialize(AtlasServiceData*) { return engine::Task<>::Done(); }
  void Dispose() {}
};

}  // namespace core
