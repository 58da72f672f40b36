/*
 * Turns each achievement, score or request to show a list into one journal entry made of the
 * call's name and a value.
 */
#include "game/core/device/game_services_provider.h"

#include <fmt/format.h>

#include "game/profile/awards/achievement_rules.h"
#include "game/services/journal.h"

namespace core {

void GameServicesProvider::Note(const char* call, const std::string& value) {
  _journal.Write(services::Journal::GameServices, call, value);
}

void GameServicesProvider::SendAchievement(const profile::AchievementRule& rule, const OnSuccess&) {
  Note("SendAchievement", engine::NameOf(rule.achievement));
}
// Board and score share the single value field, separated by a space: a board X and a score of
// 1200 give "X 1200".
void GameServicesProvider::SendScore(const profile::LeaderboardRule& rule, int64_t score, const OnSuccess&) {
  Note("SendScore", fmt::format("{} {}", engine::NameOf(rule.leaderboard), score));
}

}  // namespace core
