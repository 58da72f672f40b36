#pragma once

namespace state {

// Game time for what counts down for him: an order, a mission. It stands still behind the map and while a window
// pauses him, though the city goes on.
float PlayTime();

}  // namespace state
