#pragma once

#include "game/core/forward.h"

namespace services {

// Not built yet: no latency is measured.
class PingPongProvider {};

}  // namespace services
