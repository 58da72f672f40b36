#pragma once

#include "engine/async/task.h"
#include "game/core/base/forward.h"

namespace services {

// Not built yet: no latency is measured.
class PingPongProvider {
 public:
  engine::Task<> PingServers() { return engine::Task<>::Done(); }
};

}  // namespace services
