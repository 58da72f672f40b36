#pragma once
// The trees of pets, robots and vehicles that tokens unlock.

#include <cstdint>
#include <string>

#include "engine/data/field_rule.h"
#include "game/core/time/date_time.h"
#include "game/core/time/saved_time.h"
#include "game/state/storage/saved_dictionary.h"

namespace pets {

struct ProgressionStorage {
  using Steps = state::SavedDictionary<std::string, int>;  // a variant's id to the index of one of its steps

  Steps progress;      // the highest one unlocked
  Steps stepSeen;      // the highest when the player last looked
  Steps stepNotified;  // the highest when the next one could last be paid
  int totalCoinsToday = 0;
  float totalPercentToday = 0;     // 0 to 1
  int64_t lastResetDateTicks = 0;  // local date in 100 ns since the year 1; 0: never

  template <class A>
  void Fields(A& a) {
    a("progress", progress, engine::AtLeast(-1));
    a("stepSeen", stepSeen, engine::AtLeast(-1));
    a("stepNotified", stepNotified, engine::AtLeast(-1));
    a("totalCoinsToday", totalCoinsToday, engine::UsedUp);
    a("totalPercentToday", totalPercentToday, engine::Between(0, 1));
    core::SavedTime(a, "lastResetDateTicks", lastResetDateTicks, core::kLocalTicks);
    core::MendNever(a, lastResetDateTicks, totalCoinsToday > 0, core::kLocalTicks);
    if (!a.IsReading()) return;
    constexpr int kMost = 1000;  // no variant has so many: damage gives none away
    for (auto& [id, step] : progress) step = step < kMost ? step : -1;
  }
  // -1 when there is none.
  int GetStep(const std::string& id) const { return progress.Get(id, -1); }
  int GetSeen(const std::string& id) const { return stepSeen.Get(id, -1); }
  int GetNotified(const std::string& id) const { return stepNotified.Get(id, -1); }
  void SetProgress(const std::string& id, int step) { progress[id] = step; }
  void SetSeen(const std::string& id, int step) { stepSeen[id] = step; }
  void SetNotified(const std::string& id, int step) { stepNotified[id] = step; }
  core::DateTime LastResetDate() const { return {lastResetDateTicks, core::DateTime::Kind::Local}; }
  void SetLastResetDate(core::DateTime date) { lastResetDateTicks = date.ticks; }
  bool HasToNotify(const std::string& id) const {
    return GetNotified(id) >= 0 && GetSeen(id) < GetNotified(id);
  }
};

}  // namespace pets
