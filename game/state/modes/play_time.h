#pragma once

namespace state {

// Game time for what counts down for him: an order, a mission. It stands still while a window pauses him, though the
// city behind that goes on.
float PlayTime();

}  // namespace state
