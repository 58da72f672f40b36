#pragma once

#include <cstdint>
#include <functional>

namespace core {

// Achievements and leaderboards of the platform: there is none, so nothing is shown or sent, and no callback
// is called.
class GameServicesProvider {
 public:
  bool IsReady() const { return false; }
  void Initialize() {}
  void ShowAchievements() {}
  void ShowLeaderboards() {}
  template <class Rule>
  void SendScore(const Rule&, int64_t, const std::function<void()>&) {}
  template <class Rule>
  void SendAchievement(const Rule&, const std::function<void()>&) {}
};

}  // namespace core
