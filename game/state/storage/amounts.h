#pragma once
// Sums of what the player owns. They stop at the ends of the range instead of turning around.

#include <algorithm>
#include <cstdint>
#include <limits>

namespace state {

inline int AddAmount(int amount, int64_t delta) {
  using Limits = std::numeric_limits<int>;
  delta = std::clamp<int64_t>(delta, -(int64_t(1) << 33), int64_t(1) << 33);
  return int(std::clamp<int64_t>(amount + delta, Limits::min(), Limits::max()));
}

}  // namespace state
