#pragma once
// The city seen from straight above, in the flat colours of a street map.

#include <cstdint>
#include <vector>

#include "game/world/city/city_plan.h"

namespace world {

struct MapPicture {
  int width = 0, height = 0;
  std::vector<uint8_t> pixels;  // red, green, blue, alpha; rows from the south up
};

// May run on any thread. For the radar, cut the bounds of the map into n x n tiles from the south-west.
MapPicture DrawMap(const CityPlan& plan, Area area, int width, int height);

}  // namespace world
