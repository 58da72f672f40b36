#pragma once

#include <cstdint>
#include <functional>

namespace profile {

struct AchievementRule;
struct LeaderboardRule;

// The platform's achievements and leaderboards. The callbacks come when it has taken them.
class IAchievementService {
 public:
  using OnSuccess = std::function<void()>;
  virtual ~IAchievementService() = default;
  virtual void Initialize() = 0;
  virtual bool IsReady() const = 0;
  virtual void ShowAchievements() = 0;
  virtual void SendAchievement(const AchievementRule& rule, const OnSuccess& onSuccess) = 0;
  virtual void ShowLeaderboards() = 0;
  virtual void SendScore(const LeaderboardRule& rule, int64_t score, const OnSuccess& onSuccess) = 0;
};

}  // namespace profile
