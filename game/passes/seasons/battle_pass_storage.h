#pragma once
// The battle pass.

#include <limits>
#include <vector>

#include "game/passes/seasons/pass_progress.h"

namespace passes {

struct BattlePassStorage {
  std::vector<PassProgress> seasons;
  int lastOfferDay =
      std::numeric_limits<int>::min();  // day of the player's life on which it last opened by itself

  template <class A>
  void Fields(A& a) {
    a("seasons", seasons)("lastOfferDay", lastOfferDay);
  }
};

}  // namespace passes
