#pragma once
// The battle pass.

#include <limits>
#include <string>
#include <vector>

namespace passes {

struct BattlePassSeasonStorage {
  std::string id;
  int level = 0, xp = 0;  // xp: towards the next level

  template <class A>
  void Fields(A& a) {
    a("id", id)("level", level)("xp", xp);
  }
};

struct BattlePassStorage {
  std::vector<BattlePassSeasonStorage> seasons;
  int lastOfferDay =
      std::numeric_limits<int>::min();  // day of the player's life on which it last opened by itself

  template <class A>
  void Fields(A& a) {
    a("seasons", seasons)("lastOfferDay", lastOfferDay);
  }
};

}  // namespace passes
