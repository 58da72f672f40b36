#pragma once
// Finds places that one can walk, jump or fall into but not get out of again, by trying every spot of an area against
// the solids that stand there.

#include <vector>

#include "engine/math/vec.h"
#include "game/world/city/city_data.h"

namespace game::test {

struct Trap {
  engine::Vec3 at;    // somewhere in it
  float size = 0;     // square metres
  engine::Vec3 from;  // where one comes in
};

// `home` is where everybody must be able to return to; below `sea` nobody walks. The solids of the area must stand in
// the physics world.
std::vector<Trap> FindTraps(world::Area area, engine::Vec3 home, float sea, float step = 0.4f);

}  // namespace game::test
