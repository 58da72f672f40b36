#pragma once
// One daily quest, as it is stored.

#include <string>

#include "engine/data/field_rule.h"
#include "game/state/storage/amounts.h"

namespace passes {

struct QuestPersistentItem {
  std::string ruleId;
  int count = 0, target = 1;
  int rewardXp = 0, rewardMoney = 0;
  bool hasRewardBox = false, rewardReceived = false;

  template <class A>
  void Fields(A& a) {
    a("ruleId", ruleId);
    a("count", count, engine::Count);
    a("target", target, engine::Between(1, 1e9));
    state::SavedAmount(a, "rewardXp", rewardXp);
    state::SavedAmount(a, "rewardMoney", rewardMoney);
    a("hasRewardBox", hasRewardBox);
    a("rewardReceived", rewardReceived);
  }
};

}  // namespace passes
