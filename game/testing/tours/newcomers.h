#pragma once

#include <cstdint>

namespace game::test::tours {

// Kills the program `count` times within the first two seconds of the very first start, each time from an empty folder,
// and starts it again: its player must be as new as before. Returns the number of those who are not.
int KillNewcomers(int count, int atATime, uint64_t seed);

}  // namespace game::test::tours
