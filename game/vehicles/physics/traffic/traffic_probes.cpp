/*
 * Turns raw physics queries into answers for a car in traffic. The road is a plane through three
 * points found by rays under the axles; the free distance is the nearest hit of a swept box that
 * passes the obstacle filter. For a place to recover to, one sphere gathers the neighbours, and
 * then the car's solid shapes are tried against them as if they already stood there. Nothing is
 * remembered between calls, and the car's own parts are left out throughout.
 */
#include "game/vehicles/physics/traffic/traffic_probes.h"

#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/nav/nav_agent.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/scene/markers/virtual_values.h"
#include "game/vehicles/physics/simulation/vehicle_physics_bridge.h"

namespace vehicles {

using engine::Collider;
using engine::Found;
using engine::Hit;
using engine::Quat;
using engine::Vec3;

namespace {

constexpr float kGroundLike = 0.7f;     // upward share of a normal
constexpr float kMostSinking = 0.05f;   // m that a car may stand in the road
constexpr Vec3 kBumper(0, 0.4f, 0.6f);  // the swept box, from the middle of the front axle
// Shifted along x and z at once, so that a seam along either axis is left.
constexpr Vec3 kOffSeam(0.02f, 0, 0.03f);

bool IsPerson(const Collider& collider) {
  return dynamic_cast<const engine::CharacterCapsule*>(&collider) ||
         collider.GetNode().GetInParents<engine::NavAgent>();
}

// The second test also catches colliders that hang below the car but carry a body of their own.
bool IsPartOf(const engine::RigidBody& car, const Found& found) {
  return found.body == &car || found.collider->GetNode().IsBelow(car.GetNode());
}

// Around a box that was turned about `pivot` and put at `position`.
engine::Bounds MoveBounds(const engine::Bounds& box, Vec3 pivot, Vec3 position, const Quat& turn) {
  // Full sizes, as FromCenter expects. A box of 2 x 1 x 4 turned by 90 degrees about the vertical
  // becomes 4 x 1 x 2; at angles between, the result is larger than the box itself.
  Vec3 size = box.Size();
  return engine::Bounds::FromCenter(
      position + turn * (box.Center() - pivot),
      Abs(turn.Right()) * size.x + Abs(turn.Up()) * size.y + Abs(turn.Forward()) * size.z);
}

}  // namespace

TrafficRoadProbe::TrafficRoadProbe(engine::RigidBody& body, const TrafficVehicleSettings& settings,
                                   engine::LayerMask groundMask, engine::LayerMask obstacleMask,
                                   const TrafficVehicleSize& size, bool observeDynamicObjects)
    : _body(body),
      _settings(settings),
      _groundMask(groundMask),
      _obstacleMask(obstacleMask),
      _dimensions(0.45f * size.Width, 0.25f, 0.1f),
      _front(size.Front),
      _rear(size.Rear),
      _observeDynamicObjects(observeDynamicObjects) {}

bool TrafficRoadProbe::TryGetGround(Vec3 routePosition, const Quat& heading, TrafficGroundPose& ground) {
  // Cleared first, so a failed search leaves no old road behind.
  ground = {};
  Vec3 rearAxle = routePosition + heading.Forward() * _rear, aside = heading.Right() * _dimensions.x;
  Vec3 front, left, right;
  // A ray can slip through the seam between two pieces of ground, and a car that stood there would never drive again.
  auto find = [this](Vec3 at, Vec3& point) {
    return TryCastGround(at, point) || TryCastGround(at + kOffSeam, point);
  };
  if (!find(routePosition + heading.Forward() * _front, front) || !find(rearAxle - aside, left) ||
      !find(rearAxle + aside, right)) {
    return false;
  }
  // The order of the two edges makes the normal point up; swapped, it would point down and fail
  // the slope test.
  Vec3 normal = Vec3::Cross(front - left, right - left).Normalized();
  if (normal.y < std::cos(_settings.MaximumSlope * engine::kDegToRad)) return false;
  // Height of the plane at the route position. On a road that rises 0.1 m per metre, a position
  // 1.3 m ahead of the rear axle lies 0.13 m above `left`.
  float height = left.y - Vec3::Dot((routePosition - left).Flat(), normal) / normal.y;
  ground = {{routePosition.x, height, routePosition.z}, normal};
  return true;
}

bool TrafficRoadProbe::TryCastGround(Vec3 position, Vec3& point) const {
  std::array<Hit, 8> hits;
  const float height = _settings.GroundSearchHeight;
  size_t count = size_t(engine::ThePhysics().RaycastAll(position + Vec3::Up() * height, -Vec3::Up(),
                                                        2 * height, _groundMask, hits));
  // A full buffer may have dropped hits, so its contents are not relied on.
  if (count == hits.size()) return false;
  for (const Hit& hit : std::span(hits).first(count)) {
    // A road has no body. This keeps a car from taking another's roof for ground, and its own
    // parts are skipped as well.
    if (hit.body || IsPartOf(_body, hit) ||
        hit.normal.y < std::cos(_settings.MaximumSlope * engine::kDegToRad)) {
      continue;
    }
    point = hit.point;
    return true;
  }
  return false;
}

float TrafficRoadProbe::GetClearDistance(Vec3 position, const Quat& rotation, float distance) {
  std::array<Hit, 16> hits;
  // The distance counts from this box, 0.6 m ahead of the front axle, and not from the car's root.
  Vec3 center = position + rotation * (kBumper + Vec3::Forward() * _front);
  size_t count = size_t(engine::ThePhysics().BoxCastAll(center, _dimensions, rotation, rotation.Forward(),
                                                        distance, _obstacleMask, hits));
  if (count == hits.size()) return 0;
  for (const Hit& hit : std::span(hits).first(count)) {
    if (IsObstacle(hit)) distance = std::min(distance, hit.distance);
  }
  return distance;
}

bool TrafficRoadProbe::IsObstacle(const Hit& hit) const {
  // A surface flatter than about 45 degrees is something to drive on, not to stop for.
  if (hit.normal.y > kGroundLike || IsPartOf(_body, hit)) return false;
  if (_observeDynamicObjects && (hit.body || IsPerson(*hit.collider))) return false;
  // An obstacle may hang elsewhere in the scene and still lead back to this car through its owner.
  const engine::Node* owner = scene::VirtualValues::GetTransform(hit.node);
  return !owner || !owner->IsBelow(_body.GetNode());
}

bool TrafficRecoveryProbe::IsClear(Vec3 position, const Quat& rotation) {
  const engine::Node& car = _body.GetNode();
  float radius = 0;
  for (const Collider* shape : _body.Colliders()) {
    if (shape->IsTrigger()) continue;
    engine::Bounds box = shape->GetBounds();
    // Distance to the shape's centre plus half its diagonal: a reach from the root that holds
    // however the car is turned.
    radius = std::max(radius, Vec3::Distance(box.Center(), car.Position()) + box.Extents().Length());
  }
  // Without a solid shape there is nothing to test, and the place counts as taken.
  if (radius <= 0) return false;

  std::array<Found, 128> neighbors;
  size_t count =
      size_t(engine::ThePhysics().OverlapSphere(position, radius + 0.1f, _obstacleMask, neighbors));
  if (count == neighbors.size()) return false;
  // Shapes are read where they stand now, so they need the turn from the present rotation to the
  // wanted one.
  const Quat turn = rotation * car.Rotation().Inverse();
  for (const Found& neighbor : std::span(neighbors).first(count)) {
    if (IsPartOf(_body, neighbor) || VehiclePhysicsBridge::Capture(neighbor.collider).Body == &_body)
      continue;
    if (IsInTheWay(neighbor, position, turn)) return false;
  }
  return true;
}

bool TrafficRecoveryProbe::IsInTheWay(const Found& neighbor, Vec3 position, const Quat& turn) const {
  const Collider& other = *neighbor.collider;
  const engine::Pose otherPose{other.GetNode().Position(), other.GetNode().Rotation()};
  const bool isPerson = IsPerson(other);
  const bool isGround = !neighbor.body && !isPerson && (_groundMask & engine::MaskOf(neighbor.layer));
  const Vec3 pivot = _body.GetNode().Position();
  for (const Collider* shape : _body.Colliders()) {
    if (shape->IsTrigger()) continue;
    // For people, overlapping world boxes are enough, which keeps more room around them than the
    // exact test below.
    if (isPerson && MoveBounds(shape->GetBounds(), pivot, position, turn).Intersects(other.GetBounds()))
      return true;
    const engine::Node& node = shape->GetNode();
    engine::Pose pose{position + turn * (node.Position() - pivot), turn * node.Rotation()};
    Vec3 push;
    if (!engine::ThePhysics().Penetrates(*shape, pose, other, otherPose, &push)) continue;
    // Wheels may press slightly into the road. A push of 0.03 m straight up is resting; the same
    // push sideways is a wall, and 0.08 m up is too deep.
    bool restsOnIt = isGround && push.Length() <= kMostSinking && push.y >= kGroundLike * push.Length();
    if (!restsOnIt) return true;
  }
  return false;
}

}  // namespace vehicles
