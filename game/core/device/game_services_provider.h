#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace services {
class Journal;
}

namespace core {

// Achievements and leaderboards of the platform. There is none: what it would be told stands in the journal, nothing
// is shown, and no callback is called.
class GameServicesProvider {
 public:
  explicit GameServicesProvider(services::Journal& journal) : _journal(journal) {}
  bool IsReady() const { return false; }
  void Initialize() {}
  void ShowAchievements() { Note("ShowAchievements"); }
  void ShowLeaderboards() { Note("ShowLeaderboards"); }
  template <class Rule>
  void SendScore(const Rule&, int64_t score, const std::function<void()>&) {
    Note("SendScore", std::to_string(score));
  }
  template <class Rule>
  void SendAchievement(const Rule&, const std::function<void()>&) {
    Note("SendAchievement");
  }

 private:
  void Note(const char* call, const std::string& value = {});
  services::Journal& _journal;
};

}  // namespace core
