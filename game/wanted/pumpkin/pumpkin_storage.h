#pragma once
// The pumpkin-head event.

#include "engine/data/field_rule.h"

namespace wanted {

struct PumpkinStorage {
  int Progress = 0;  // 0 to 100
  bool Completed = false;
  bool RewardClaimed = false;

  template <class A>
  void Fields(A& a) {
    a("Progress", Progress, engine::Between(0, 100))("Completed", Completed)("RewardClaimed", RewardClaimed);
  }
};

}  // namespace wanted
