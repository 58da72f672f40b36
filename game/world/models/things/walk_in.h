#pragma once
// Houses that can be walked into. Their doors and gates are things of their own.

#include "game/world/models/house.h"

namespace world {

constexpr Vec2 kDoorway{1.3f, 2.5f};  // width and height, metres
// To the touch a doorway and its leaf are so much wider on each side, or people would find no way through.
constexpr float kDoorwaySlack = 0.3f;
constexpr float kWalkInWall = 0.3f;  // metres thick

constexpr float kLiftWidth = 2.6f, kLiftDepth = 2.2f;  // of its car

// Four walls round the builder's place, so far outside, with a doorway in the middle of the front; and a floor.
void WalkInWalls(House& h, Vec2 size, float height);
// Beside the way of a lift that rises so far.
void LiftMasts(House& h, Vec3 foot, float travel);
// Round a terrace, with a gap in front for a lift.
void RoundRailing(House& h, Vec3 middle, float radius);

}  // namespace world
