#pragma once
// How far the player has come in the gang fights.

#include <cstdint>

#include "engine/data/field_rule.h"
#include "game/core/time/saved_time.h"

namespace minigames {

struct RampageStorage {
  int level = 1;
  int attemptNumber = 0;            // at this level
  int64_t nextLevelUnlockTime = 0;  // Unix seconds

  template <class A>
  void Fields(A& a) {
    constexpr int kMost = 1000;  // nobody comes so far: such gangs could never be beaten
    a("level", level, engine::Between(1, kMost));
    if (a.IsReading() && level == kMost) level = 1;
    a("attemptNumber", attemptNumber, engine::Count)("nextLevelUnlockTime", nextLevelUnlockTime,
                                                     engine::LongWait);
    core::MendNever(a, nextLevelUnlockTime, level > 1, core::kWaitsEnd);
  }
};

}  // namespace minigames
