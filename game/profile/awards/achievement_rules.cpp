/*
 * Judges rules against the player's record without changing it, and names for the archive the
 * fields that make up each rule and the settings asset.
 */
#include "game/profile/awards/achievement_rules.h"

#include <algorithm>

#include "engine/data/archive.h"
#include "game/profile/game_service_data.h"

ENGINE_ASSET(profile::AchievementsManagerData);

namespace profile {

bool AchievementCounterRule::IsReady(const GameServiceData& record) const {
  // Reaching the threshold is enough: with a count of 10, the tenth deed makes it ready and the
  // ninth does not.
  return record.GetCount(counter) >= count;
}
bool AchievementCombinationRule::IsReady(const GameServiceData& record) const {
  // Looks at achievements already recorded, not at counters. An empty combination is ready at
  // once.
  return std::ranges::all_of(combination, [&](auto needed) { return record.HasAchievement(needed); });
}

void AchievementCounterRule::Fields(engine::Archive& a) {
  a("achievement", achievement)("dashboardName", dashboardName)("counter", counter)("count", count);
}
void AchievementCombinationRule::Fields(engine::Archive& a) {
  a("achievement", achievement)("dashboardName", dashboardName)("combination", combination);
}
void LeaderboardRule::Fields(engine::Archive& a) {
  a("leaderboard", leaderboard)("dashboardName", dashboardName)("minValue", minValue)("minDelta", minDelta);
}
void AchievementsManagerData::Fields(engine::Archive& a) {
  a("counterRules", counterRules)("combinationRules", combinationRules)("leaderboardRules", leaderboardRules);
}

}  // namespace profile
