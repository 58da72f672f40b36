#pragma once
// Many evenings, each in a process of its own: so they run side by side, and one that crashes or hangs is a fault like
// any other. Both print as they go and return the number of failures.

#include "game/testing/tours/evening.h"

namespace game::test::tours {

struct Sweep {
  Plan first;  // the others have the next seeds; without a temper the seed chooses one
  int count = 1, atATime = 1;
  bool playsTwice = false;    // and fails when the two evenings differ
  std::string pictureFolder;  // empty: no pictures
};

int PlayEvenings(const Sweep& sweep);
// Kills players in the street, in jobs, in missions and in the middle of trades, `count` times in all. Each time the game
// must start again without a fault and with what he had two seconds before, nothing lost and nothing paid twice: mostly
// the program `zelvorin` first, which is killed too, then his.
int KillEvenings(const Sweep& sweep);

}  // namespace game::test::tours
