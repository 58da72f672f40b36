#pragma once
// Pieces that the districts' landmarks share.

#include "game/world/models/house.h"

namespace world {

constexpr uint32_t kBrick = 0xB5705A, kRust = 0xB8603A, kSteel = 0xB7C0C4, kSignalRed = 0xE23D3D,
                   kSignalYellow = 0xFFC531;

// A box that is seen and touched.
void Solid(Draft& d, Vec3 center, Vec3 size, PartLayer layer = PartLayer::SecondaryBuildings);
// Turned about an upright through `foot`; the profile holds radius and height from the bottom up.
void Lathe(Draft& d, Vec3 foot, const std::vector<Vec2>& profile, int segments = 16);
// The same in upright stripes of two colours.
void StripedLathe(Draft& d, Vec3 foot, const std::vector<Vec2>& profile, int stripes, uint32_t first,
                  uint32_t second);
// What one bumps into of something round.
void TouchRound(Draft& d, Vec3 foot, float radius, float height,
                PartLayer layer = PartLayer::ImportantBuildings);
// A lamp that glows at night.
void Bulb(Draft& d, Vec3 at, uint32_t color, float radius, float glow);
void BulbRing(Draft& d, Vec3 center, float radius, int count);
// On a wall, looking out along z.
void ClockFace(Draft& d, Vec3 center, float radius);

}  // namespace world
