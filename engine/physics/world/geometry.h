#pragma once
// Distances, rays and sweeps against single convex pieces. For the .cpp files of engine/physics only.

#include <btBulletCollisionCommon.h>

#include "engine/math/vec.h"

namespace engine {

struct Piece;

inline btVector3 ToBt(Vec3 v) { return {v.x, v.y, v.z}; }
inline Vec3 FromBt(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline btQuaternion ToBt(const Quat& q) { return {q.x, q.y, q.z, q.w}; }
inline Quat FromBt(const btQuaternion& q) { return {q.x(), q.y(), q.z(), q.w()}; }
inline btTransform ToBt(Vec3 position, const Quat& rotation) {
  return btTransform(ToBt(rotation), ToBt(position));
}

// A box, a sphere or capsule, a triangle, or any other convex shape, placed in the world.
struct Convex {
  enum class Kind : uint8_t { Box, Round, Triangle, Other } kind = Kind::Box;
  const Piece* piece = nullptr;
  const btCollisionObject* object = nullptr;
  Bounds bounds;
  Vec3 a, b, c;                          // Box: centre and half size; Round: both ends; Triangle: corners
  Vec3 axes[3];                          // Box: its directions
  float radius = 0;                      // Round
  const btConvexShape* shape = nullptr;  // Other
  btTransform place;                     // Other
};

// A line between two points with a radius around it: a sphere or a capsule.
struct Round {
  Vec3 a, b;
  float radius = 0;
  Bounds GetBounds() const {
    Bounds bounds;
    bounds.Add(a), bounds.Add(b);
    Vec3 around(radius, radius, radius);
    return {bounds.min - around, bounds.max + around};
  }
  Round Moved(Vec3 by) const { return {a + by, b + by, radius}; }
};

struct Gap {
  float distance = 0;  // negative: how deep they overlap
  Vec3 normal;         // from the piece to the round shape
  Vec3 point;          // on the piece
};

Gap Measure(const Round& round, const Convex& piece);
// The way until the round shape touches the piece; false when it passes or goes away from it. `direction` has
// length 1. Shapes that overlap at the start touch at 0.
bool Sweep(const Round& round, Vec3 direction, float most, const Convex& piece, float* way, Gap* gap);
// `direction` has length 1. A ray that starts inside hits nothing.
bool RayHits(const Convex& piece, Vec3 from, Vec3 direction, float most, float* way, Vec3* normal);

// The same for any convex shape.
Gap Measure(const btConvexShape& shape, const btTransform& place, const Convex& piece);
bool Sweep(const btConvexShape& shape, const btTransform& place, Vec3 direction, float most,
           const Convex& piece, float* way, Gap* gap);

// Of a mesh's or hull's surface; the point itself inside a solid piece.
Vec3 ClosestPointOn(const Convex& piece, Vec3 point);

}  // namespace engine
