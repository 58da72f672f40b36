#pragma once
// Somebody who wanders through the city for a while, as a child with the phone would: he runs to places that take his
// fancy, jumps, crouches, bumps into things and tries to get round them. The same seed gives the same tour.

#include <cstdint>
#include <string>

#include "engine/math/vec.h"

namespace game::test {

class Walker;

struct TourReport {
  std::string problem;  // empty: all went well
  engine::Vec3 from, at;
  double seconds = 0;  // when it ended
  float distance = 0;  // metres that he covered
  double held = 0;     // the longest time, in seconds, that he didn't get away from a place
  engine::Vec3 heldAt;
};

constexpr double kTourLength = 60;  // seconds

TourReport Wander(Walker& walker, uint64_t seed, bool tells = false);

}  // namespace game::test
