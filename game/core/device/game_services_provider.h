#pragma once

#include <string>

#include "game/profile/awards/i_achievement_service.h"

namespace services {
class Journal;
}

namespace core {

// Achievements and leaderboards of the platform. There is none: what it would be told stands in the journal, nothing
// is shown, and no callback is called.
class GameServicesProvider : public profile::IAchievementService {
 public:
  explicit GameServicesProvider(services::Journal& journal) : _journal(journal) {}
  bool IsReady() const override { return false; }
  void Initialize() override {}
  void ShowAchievements() override { Note("ShowAchievements"); }
  void ShowLeaderboards() override { Note("ShowLeaderboards"); }
  void SendAchievement(const profile::AchievementRule& rule, const OnSuccess&) override;
  void SendScore(const profile::LeaderboardRule& rule, int64_t score, const OnSuccess&) override;

 private:
  void Note(const char* call, const std::string& value = {});
  services::Journal& _journal;
};

}  // namespace core
