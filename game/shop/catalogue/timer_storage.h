#pragma once
// Named timers and daily counters.

#include <cstdint>
#include <string>

#include "engine/data/field_rule.h"
#include "game/core/time/saved_time.h"
#include "game/state/storage/saved_dictionary.h"

namespace shop {

struct TimerRecord {
  std::string id;
  int64_t startTimestamp = 0, finishTimestamp = 0;  // Unix seconds

  template <class A>
  void Fields(A& a) {
    a("id", id);
    core::SavedTime(a, "startTimestamp", startTimestamp);
    a("finishTimestamp", finishTimestamp, engine::LongWait);
  }
};
struct CounterRecord {
  std::string id;
  int count = 0, max = 0;
  int64_t date = 0;  // Unix seconds of the local midnight of its day

  template <class A>
  void Fields(A& a) {
    a("id", id)("count", count, engine::UsedUp)("max", max, engine::Count);
    core::SavedTime(a, "date", date);
  }
};
using TimerDictionary = state::SavedDictionary<std::string, TimerRecord>;
using CounterDictionary = state::SavedDictionary<std::string, CounterRecord>;

struct TimerStorage {
  TimerDictionary timers;
  CounterDictionary counters;

  template <class A>
  void Fields(A& a) {
    a("timers", timers)("counters", counters);
  }
};

}  // namespace shop
