#pragma once
// One daily quest, as it is stored.

#include <string>

namespace passes {

struct QuestPersistentItem {
  std::string ruleId;
  int count = 0, target = 0;
  int rewardXp = 0, rewardMoney = 0;
  bool hasRewardBox = false, rewardReceived = false;

  template <class A>
  void Fields(A& a) {
    a("ruleId", ruleId);
    a("count", count);
    a("target", target);
    a("rewardXp", rewardXp);
    a("rewardMoney", rewardMoney);
    a("hasRewardBox", hasRewardBox);
    a("rewardReceived", rewardReceived);
  }
};

}  // namespace passes
