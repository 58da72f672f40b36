#pragma once
// The dumpsters of the city.

#include <cstdint>
#include <vector>

#include "engine/data/field_rule.h"
#include "game/core/time/saved_time.h"

namespace minigames {

struct DumpsterData {
  int id = 0;
  int countGarbageRecycled = 0;  // in this cycle
  int64_t lastResetDate = 0;     // start of the cycle: local time in 100 ns since the year 1

  template <class A>
  void Fields(A& a) {
    a("id", id)("countGarbageRecycled", countGarbageRecycled, engine::UsedUp);
    core::SavedTime(a, "lastResetDate", lastResetDate, core::kLocalTicks);
    core::MendNever(a, lastResetDate, countGarbageRecycled > 0, core::kLocalTicks);
  }
};

struct DumpstersStorage {
  bool tutorialCompleted = false;
  std::vector<DumpsterData> dumpstersData;

  template <class A>
  void Fields(A& a) {
    a("tutorialCompleted", tutorialCompleted)("dumpstersData", dumpstersData);
  }
};

}  // namespace minigames
