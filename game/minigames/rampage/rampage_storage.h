#pragma once
// How far the player has come in the gang fights.

#include <cstdint>

namespace minigames {

struct RampageStorage {
  int level = 1;
  int attemptNumber = 0;            // at this level
  int64_t nextLevelUnlockTime = 0;  // Unix seconds

  template <class A>
  void Fields(A& a) {
    a("level", level)("attemptNumber", attemptNumber)("nextLevelUnlockTime", nextLevelUnlockTime);
  }
};

}  // namespace minigames
