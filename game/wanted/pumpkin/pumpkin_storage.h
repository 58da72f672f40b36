/*
 * The saved state of the pumpkin event, with the field list that an archive walks.
 */
#pragma once
// The pumpkin-head event.

#include "engine/data/field_rule.h"
#include "game/state/storage/amounts.h"

namespace wanted {

struct PumpkinStorage {
  int Progress = 0;  // 0 to 100
  bool Completed = false;
  bool RewardClaimed = false;

  template <class A>
  void Fields(A& a) {
    state::SavedAmount(a, "Progress", Progress);
    // The cap equals PumpkinHandler::MaxProgress: a stored 250 becomes 100.
    Progress = std::min(Progress, 100);
    a("Completed", Completed)("RewardClaimed", RewardClaimed);
  }
};

}  // namespace wanted
