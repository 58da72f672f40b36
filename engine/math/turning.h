#pragma once
// Turning one vector towards another.

#include "engine/math/vec.h"

namespace engine {

// Degrees from one to the other; below 0 where the short way round goes against the axis' sense of turning.
inline float SignedAngle(Vec3 from, Vec3 to, Vec3 axis) {
  float angle = Vec3::Angle(from, to);
  return Vec3::Dot(axis, Vec3::Cross(from, to)) < 0 ? -angle : angle;
}

// Turns `from` by at most this angle; its length stays.
inline Vec3 TurnTowards(Vec3 from, Vec3 to, float mostDegrees) {
  if (from.Normalized() == Vec3() || to.Normalized() == Vec3()) return from;
  return Quat::RotateTowards({}, Quat::FromToRotation(from, to), mostDegrees) * from;
}

// Blends the directions along the arc between them, and the lengths straight. From or to a vector without a
// direction it is a straight blend.
inline Vec3 Slerp(Vec3 from, Vec3 to, float t) {
  if (from.Normalized() == Vec3() || to.Normalized() == Vec3()) return Vec3::Lerp(from, to, t);
  Quat turn = Quat::Slerp({}, Quat::FromToRotation(from, to), Clamp01(t));
  return turn * from.Normalized() * Lerp(from.Length(), to.Length(), t);
}

}  // namespace engine
