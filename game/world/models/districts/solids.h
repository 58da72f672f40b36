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
// For freight; it lies along z.
constexpr Vec3 kContainer{2.5f, 2.6f, 12};
constexpr uint32_t kFreight[] = {0xE4572E, 0x2E86AB, 0xF3A712, 0x1F9E89, 0x6C5B7B, 0xF6F4EF};
void Container(Draft& d, Vec3 foot, uint32_t color, bool hasRibs);

}  // namespace world
