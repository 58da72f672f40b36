#pragma once
// The pumpkin-head event.

namespace wanted {

struct PumpkinStorage {
  int Progress = 0;  // 0 to 100
  bool Completed = false;
  bool RewardClaimed = false;

  template <class A>
  void Fields(A& a) {
    a("Progress", Progress)("Completed", Completed)("RewardClaimed", RewardClaimed);
  }
};

}  // namespace wanted
