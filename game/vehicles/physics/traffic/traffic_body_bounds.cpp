/*
 * Reduces colliders and whole bodies to boxes that turn only about the vertical, and works out
 * when two such boxes in straight motion meet. A body's box grows from its root by taking in the
 * box of one solid collider after another. Growing, world bounds and contact times all rest on the
 * same projection of a box onto an axis, so a change to Radius reaches all three.
 */
#include "game/vehicles/physics/traffic/traffic_body_bounds.h"

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/vehicles/physics/traffic/traffic_vehicle_settings.h"

namespace vehicles {

using engine::Vec3;

// Right is computed from the Forward member, which works because Forward is declared before it.
TrafficBodyBounds::TrafficBodyBounds(Vec3 center, Vec3 halfExtents, Vec3 forward)
    : Center(center),
      HalfExtents(halfExtents),
      Forward(forward.Flat().Normalized()),
      Right(Vec3::Cross(Vec3::Up(), Forward)) {}

TrafficBodyBounds TrafficBodyBounds::FromCollider(const engine::Collider& collider) {
  const engine::Bounds world = collider.GetBounds();
  engine::Bounds own;
  if (auto* box = dynamic_cast<const engine::BoxCollider*>(&collider)) {
    own = engine::Bounds::FromCenter(box->Center(), box->Size());
  } else if (auto* hull = dynamic_cast<const engine::ConvexCollider*>(&collider)) {
    for (Vec3 point : hull->Points()) own.Add(point);
  }
  // Shapes without points of their own, and those leaning more than about 26 degrees (cosine 0.9),
  // get their world box with a world heading. Upside down still counts as upright.
  if (own.IsEmpty() || std::fabs(collider.GetNode().Up().y) < 0.9f) {
    return {world.Center(), world.Extents(), Vec3::Forward()};
  }
  const engine::Node& node = collider.GetNode();
  // Width and length come from the shape itself, but the height from the world box, which includes
  // a slight lean. A mirrored scale would make halves negative, hence the absolute values.
  Vec3 half = own.Extents() * node.Scale();
  return {
      node.ToWorld(own.Center()), {std::fabs(half.x), world.Extents().y, std::fabs(half.z)}, node.Forward()};
}

TrafficBodyBounds TrafficBodyBounds::FromBody(const engine::RigidBody& body) {
  // The box starts without size at the root, so the root is inside the result even if no collider
  // surrounds it.
  TrafficBodyBounds box(body.GetNode().Position(), {}, body.GetNode().Forward());
  for (const engine::Collider* shape : body.Colliders()) {
    if (!shape->IsTrigger()) box = box.Encapsulate(FromCollider(*shape));
  }
  return box;
}

float TrafficBodyBounds::Radius(Vec3 axis) const {
  return std::fabs(axis.y) * HalfExtents.y + HalfExtents.x * std::fabs(Vec3::Dot(axis, Right)) +
         HalfExtents.z * std::fabs(Vec3::Dot(axis, Forward));
}

TrafficBodyBounds TrafficBodyBounds::Move(Vec3 movement, float margin) const {
  TrafficBodyBounds moved = *this;
  moved.Center += movement;
  moved.HalfExtents += Vec3::One() * margin;
  return moved;
}

TrafficBodyBounds TrafficBodyBounds::Encapsulate(const TrafficBodyBounds& other) const {
  TrafficBodyBounds both = *this;
  // Both boxes become intervals measured from this box's old centre. With a half of 1 and another
  // of radius 1 at offset 3, the span is -1 to 4: the centre moves 1.5 and the half becomes 2.5.
  auto grow = [&](Vec3 axis, float& half) {
    float offset = Vec3::Dot(other.Center - Center, axis), radius = other.Radius(axis);
    float low = std::min(-half, offset - radius), high = std::max(half, offset + radius);
    both.Center += axis * ((low + high) / 2);
    half = (high - low) / 2;
  };
  grow(Right, both.HalfExtents.x);
  grow(Vec3::Up(), both.HalfExtents.y);
  grow(Forward, both.HalfExtents.z);
  return both;
}

engine::Bounds TrafficBodyBounds::WorldBounds() const {
  return engine::Bounds::FromCenter(Center,
                                    Vec3(Radius(Vec3::Right()), HalfExtents.y, Radius(Vec3::Forward())) * 2);
}

bool TrafficCollisionPrediction::TryGetContactTime(const TrafficBodyBounds& first, Vec3 firstVelocity,
                                                   const TrafficBodyBounds& second, Vec3 secondVelocity,
                                                   float horizon, float& time) {
  time = kUnlimited;
  const Vec3 offset = second.Center - first.Center, velocity = secondVelocity - firstVelocity;
  // A level heading has length 1 and a missing one 0; without a heading the axes below would
  // separate nothing.
  if (!std::isfinite(horizon) || horizon < 0 || !offset.IsFinite() || !velocity.IsFinite() ||
      first.Forward.SqrLength() < 0.5f || second.Forward.SqrLength() < 0.5f) {
    return false;
  }
  // They touch while their shadows overlap on every axis.
  float enter = 0, exit = horizon;
  // For upright boxes the level sides of both and the vertical are all the axes that can separate
  // them.
  for (Vec3 axis : {first.Right, first.Forward, second.Right, second.Forward, Vec3::Up()}) {
    float reach = first.Radius(axis) + second.Radius(axis);
    float apart = Vec3::Dot(axis, offset), speed = Vec3::Dot(axis, velocity);
    if (std::fabs(speed) < 0.0001f) {
      if (std::fabs(apart) >= reach) return false;
      continue;
    }
    // Times at which the shadows begin and cease to overlap, in either order. With 10 m apart, a
    // reach of 2 and a speed of -4 they are 3 and 2, so the overlap lasts from 2 s to 3 s.
    float one = (-reach - apart) / speed, other = (reach - apart) / speed;
    enter = std::max(enter, std::min(one, other));
    exit = std::min(exit, std::max(one, other));
    if (exit < enter) return false;
  }
  time = enter;
  return true;
}

}  // namespace vehicles
