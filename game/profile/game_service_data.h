#pragma once
// Achievements and best scores.

#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/data/field_rule.h"
#include "game/profile/achievements.h"
#include "game/state/storage/amounts.h"
#include "game/state/storage/saved_dictionary.h"

namespace profile {

using AchievementCounterDictionary = state::SavedDictionary<std::string, int>;
using LeaderboardCounterDictionary = state::SavedDictionary<std::string, int64_t>;

struct GameServiceData {
  AchievementCounterDictionary counters;
  LeaderboardCounterDictionary leaderboards;  // the best score sent
  std::vector<std::string> achievements;      // unlocked
  std::vector<std::string> incrementedIds;    // owned things that have been counted, so that each counts once

  template <class A>
  void Fields(A& a) {
    state::SavedAmount(a, "counters", counters);
    a("leaderboards", leaderboards, engine::AtLeast(0));
    a("achievements", achievements);
    a("incrementedIds", incrementedIds);
  }
  int GetCount(AchievementCounterType type) const { return counters.Get(engine::NameOf(type)); }
  void SetCount(AchievementCounterType type, int count) { counters[engine::NameOf(type)] = count; }
  void IncrementCount(AchievementCounterType type) { ++counters[engine::NameOf(type)]; }
  int64_t GetScore(Leaderboard leaderboard) const { return leaderboards.Get(engine::NameOf(leaderboard)); }
  void SetScore(Leaderboard leaderboard, int64_t score) { leaderboards[engine::NameOf(leaderboard)] = score; }
  bool HasAchievement(Achievement achievement) const {
    return Contains(achievements, engine::NameOf(achievement));
  }
  void AddAchievement(Achievement achievement) {
    if (!HasAchievement(achievement)) achievements.push_back(engine::NameOf(achievement));
  }
  bool HasId(const std::string& id) const { return Contains(incrementedIds, id); }
  void AddId(const std::string& id) { incrementedIds.push_back(id); }

 private:
  static bool Contains(const std::vector<std::string>& list, const std::string& text) {
    return std::find(list.begin(), list.end(), text) != list.end();
  }
};

}  // namespace profile
