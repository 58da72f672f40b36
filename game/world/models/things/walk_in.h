#pragma once
// Houses that can be walked into. Their doors and gates are things of their own.

#include "game/world/models/house.h"

namespace world {

constexpr Vec2 kDoorway{1.3f, 2.5f};  // width and height, metres
constexpr float kWalkInWall = 0.3f;   // metres thick

// Four walls round the builder's place, so far outside, with a doorway in the middle of the front; and a floor.
void WalkInWalls(House& h, Vec2 size, float height);

}  // namespace world
