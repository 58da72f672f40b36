#pragma once
// Sums of what the player owns. They stop at the ends of the range instead of turning around.

#include <algorithm>
#include <cstdint>
#include <limits>
#include <type_traits>
#include <vector>

#include "engine/data/field_rule.h"

namespace state {

inline int AddAmount(int amount, int64_t delta) {
  using Limits = std::numeric_limits<int>;
  delta = std::clamp<int64_t>(delta, -(int64_t(1) << 33), int64_t(1) << 33);
  return int(std::clamp<int64_t>(amount + delta, Limits::min(), Limits::max()));
}

// One of them, or a list or dictionary of them, in a record's list of fields. A damaged one makes nobody rich: what no player
// comes to is nothing.
template <class Archive, class T>
void SavedAmount(Archive& a, const char* name, T& amount) {
  a(name, amount, engine::Count);
  if (!a.IsReading()) return;
  auto mend = [](int& one) { one = one < int(engine::Count.high) ? one : 0; };
  if constexpr (std::is_same_v<T, int>) {
    mend(amount);
  } else if constexpr (std::is_same_v<T, std::vector<int>>) {
    for (int& one : amount) mend(one);
  } else {
    for (auto& [key, one] : amount) mend(one);
  }
}

}  // namespace state
