#pragma once

#include "engine/async/task.h"
#include "engine/math/vec.h"

namespace world {

// Not built yet: the world is not streamed, so what is there is there at once.
class WorldModule : public engine::Tracked {
 public:
  engine::Task<> Settle(engine::CancellationToken) { return engine::Task<>::Done(); }
  engine::Task<> Preload(engine::Vec3) { return engine::Task<>::Done(); }
};

}  // namespace world
