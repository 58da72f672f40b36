#pragma once
// The arcade cabinet.

#include <cstdint>

#include "engine/data/field_rule.h"
#include "game/core/time/saved_time.h"
#include "game/machines/arcade/arcade_types.h"
#include "game/state/storage/amounts.h"
#include "game/state/storage/saved_dictionary.h"

namespace machines {

struct ArcadeMachineStorage {
  int spinsAmount = 0;      // of the wheel, owned
  int contentIndex = 0;     // the wheel's next item
  int forcedSpinIndex = 0;  // the next result that is fixed in advance
  int totalSpinsPlayed = 0;
  int64_t NextFreeSpin = 0;                          // Unix seconds
  state::SavedDictionary<ArcadeTypes, int> records;  // best scores

  template <class A>
  void Fields(A& a) {
    state::SavedAmount(a, "spinsAmount", spinsAmount);
    a("contentIndex", contentIndex, engine::Count);
    a("forcedSpinIndex", forcedSpinIndex, engine::UsedUp);
    a("totalSpinsPlayed", totalSpinsPlayed, engine::Count);
    a("NextFreeSpin", NextFreeSpin, engine::LongWait);
    state::SavedAmount(a, "records", records);
    if (a.IsReading() && forcedSpinIndex == 0) forcedSpinIndex = totalSpinsPlayed;
    core::MendNever(a, NextFreeSpin, totalSpinsPlayed > 0, core::kWaitsEnd);
  }
};

}  // namespace machines
