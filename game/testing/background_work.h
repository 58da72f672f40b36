#pragma once

#include "engine/math/vec.h"

namespace game::test {

// For benchmarks. A player's game soon has the ways and the vehicles' shapes from its workers; on the simulated clock
// they are made within the frame that first needs them, unless this has been called.
void FinishBackgroundWork(engine::Vec3 around);

}  // namespace game::test
