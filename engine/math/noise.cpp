#include "engine/math/noise.h"

#include <cstdint>

#include "engine/math/vec.h"

namespace engine {
namespace {

// The height at an offset from a corner of the grid, on the slope that this corner has drawn.
float Slope(int column, int row, Vec2 offset) {
  constexpr float kSlant = 0.70710678f;
  constexpr Vec2 kDirections[] = {{1, 0},
                                  {-1, 0},
                                  {0, 1},
                                  {0, -1},
                                  {kSlant, kSlant},
                                  {-kSlant, kSlant},
                                  {kSlant, -kSlant},
                                  {-kSlant, -kSlant}};
  uint32_t hash = uint32_t(column) * 0x9E3779B1u ^ uint32_t(row) * 0x85EBCA77u;
  hash = (hash ^ hash >> 15) * 0x2C1B3C6Du;
  return Vec2::Dot(kDirections[hash >> 29], offset);
}

float Fade(float t) { return t * t * t * (t * (t * 6 - 15) + 10); }

}  // namespace

float PerlinNoise(float x, float y) {
  int column = int(std::floor(x)), row = int(std::floor(y));
  float u = x - float(column), v = y - float(row);
  float below = Lerp(Slope(column, row, {u, v}), Slope(column + 1, row, {u - 1, v}), Fade(u));
  float above = Lerp(Slope(column, row + 1, {u, v - 1}), Slope(column + 1, row + 1, {u - 1, v - 1}), Fade(u));
  return Clamp01(0.5f + Lerp(below, above, Fade(v)) * 0.70710678f);
}

}  // namespace engine
