#pragma once

#include "engine/data/field_rule.h"

namespace story {

// What a mission pays.
struct MissionReward {
  int amount = 0;  // money
  int tokens = 0;
  bool IsEmpty() const { return amount <= 0 && tokens <= 0; }

  template <class A>
  void Fields(A& a) {
    a("amount", amount, engine::AtLeast(0))("tokens", tokens, engine::AtLeast(0));
  }
};

}  // namespace story
