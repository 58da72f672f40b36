#pragma once
// How traffic sees things: as upright boxes that move in straight lines.

#include "engine/math/vec.h"

namespace engine {
class Collider;
class RigidBody;
}  // namespace engine

namespace vehicles {

struct TrafficBodyBounds {
  TrafficBodyBounds() = default;
  TrafficBodyBounds(engine::Vec3 center, engine::Vec3 halfExtents, engine::Vec3 forward);
  static TrafficBodyBounds FromCollider(const engine::Collider& collider);
  static TrafficBodyBounds FromBody(const engine::RigidBody& body);  // round all that is solid of it

  engine::Vec3 Center;
  engine::Vec3 HalfExtents;     // across, up, along
  engine::Vec3 Forward, Right;  // level; zero when the forward it was given points straight up

  float Radius(engine::Vec3 axis) const;  // half of its extent along this axis
  TrafficBodyBounds Move(engine::Vec3 movement, float margin) const;
  TrafficBodyBounds Encapsulate(const TrafficBodyBounds& other) const;  // keeps its own heading
  engine::Bounds WorldBounds() const;
};

struct TrafficCollisionPrediction {
  // Seconds until the two touch, if that is within the horizon; 0 when they overlap now.
  static bool TryGetContactTime(const TrafficBodyBounds& first, engine::Vec3 firstVelocity,
                                const TrafficBodyBounds& second, engine::Vec3 secondVelocity, float horizon,
                                float& time);
};

}  // namespace vehicles
