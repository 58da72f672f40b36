#pragma once
// Small measures of points and directions, most of them as a map shows things: from above.

#include "engine/math/vec.h"

namespace engine {

constexpr Vec2 OnMap(Vec3 point) { return {point.x, point.z}; }
inline float FlatDistance(Vec3 a, Vec3 b) { return (a - b).Flat().Length(); }
// The Quat::Yaw that looks this way.
inline float YawOf(Vec2 way) { return std::atan2(way.x, way.y) * kRadToDeg; }
inline float YawOf(Vec3 way) { return YawOf(OnMap(way)); }

inline Vec3 Abs(Vec3 v) { return {std::fabs(v.x), std::fabs(v.y), std::fabs(v.z)}; }

// From 0 to 1 as `t` goes from 0 to 1, with a soft start and a soft end.
constexpr float SmoothStep(float t) { return t * t * (3 - 2 * t); }
constexpr float SmoothStep(float from, float to, float value) {
  return SmoothStep(InverseLerp(from, to, value));
}

}  // namespace engine
