#pragma once
// What unlocks each achievement, and when a score is worth sending.

#include <cstdint>
#include <vector>

#include "engine/content/asset.h"
#include "game/profile/achievements.h"

namespace profile {

struct GameServiceData;

struct AchievementRule {
  virtual ~AchievementRule() = default;
  ::profile::Achievement achievement = ::profile::Achievement::MountainLevel1;
  int dashboardName = 0;  // as the game service knows it
  virtual bool IsReady(const GameServiceData& record) const = 0;
};
struct AchievementCounterRule : AchievementRule {
  AchievementCounterType counter = AchievementCounterType::None;
  int count = 0;
  bool IsReady(const GameServiceData& record) const override;
  void Fields(engine::Archive& a);
};
struct AchievementCombinationRule : AchievementRule {
  std::vector<::profile::Achievement> combination;  // all of them
  bool IsReady(const GameServiceData& record) const override;
  void Fields(engine::Archive& a);
};
struct LeaderboardRule {
  ::profile::Leaderboard leaderboard = ::profile::Leaderboard::Money;
  int dashboardName = 0;
  int64_t minValue = 0;
  int64_t minDelta = 0;  // by which it beats the best one so far
  void Fields(engine::Archive& a);
};

class AchievementsManagerData : public engine::Asset {
 public:
  std::vector<AchievementCounterRule> counterRules;
  std::vector<AchievementCombinationRule> combinationRules;
  std::vector<LeaderboardRule> leaderboardRules;
  void Fields(engine::Archive& a) override;
};

}  // namespace profile
