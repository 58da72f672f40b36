#pragma once
// One daily quest, as it is stored.

#include <string>

#include "engine/data/field_rule.h"
#include "game/state/storage/amounts.h"

namespace passes {

struct QuestPersistentItem {
  std::string ruleId;
  static constexpr int kLostTarget = int(engine::UsedUp.high);
  int count = 0, target = 1;
  int rewardXp = 0, rewardMoney = 0;
  bool hasRewardBox = false, rewardReceived = false;

  template <class A>
  void Fields(A& a) {
    a("ruleId", ruleId);
    state::SavedAmount(a, "count", count);
    a("target", target, engine::UsedUp);
    if (a.IsReading() && target == 0) target = kLostTarget;
    state::SavedAmount(a, "rewardXp", rewardXp);
    state::SavedAmount(a, "rewardMoney", rewardMoney);
    a("hasRewardBox", hasRewardBox);
    a("rewardReceived", rewardReceived);
  }
};

}  // namespace passes
