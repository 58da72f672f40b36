#pragma once

namespace story {

// What a mission pays.
struct MissionReward {
  int amount = 0;  // money
  int tokens = 0;
  bool IsEmpty() const { return amount <= 0 && tokens <= 0; }

  template <class A>
  void Fields(A& a) {
    a("amount", amount)("tokens", tokens);
  }
};

}  // namespace story
