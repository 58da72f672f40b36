#include "game/npc/traffic/rules/turn_round.h"

#include <algorithm>

#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "game/core/base/tags_layers.h"
#include "game/vehicles/features/ai/traffic_car_driver_brain.h"
#include "game/vehicles/physics/i_vehicle.h"
#include "game/vehicles/physics/traffic/traffic_vehicle_motor.h"

namespace npc {

using engine::Vec3;
using Path = std::vector<Vec3>;

namespace {

constexpr float kTail = 5, kStep = 1;         // m
constexpr float kGently = 1.2f;               // times the shortest way back into a lane
constexpr float kFurthestLane = 9;            // m from the middle of his own
constexpr Vec3 kRoom(1.05f, 0.35f, 2.4f);     // m to each side of a car's middle
constexpr float kBumpers = 0.9f;              // m above the ground: higher than any kerb
constexpr float kSwings[] = {0, 0.8f, 1.6f};  // m to the right, before he turns

// Places as he sees them: x to the right, z ahead.
struct Turn {
  float swing, radius, lane;        // m; the last: to the lane back
  float begins = 0, swingBack = 0;  // m along the street in which he swings out, and into the lane

  // To the left. He turns the wheel and turns it back; a sudden bend could not be steered.
  Path HalfCircle() const {
    constexpr float kSlice = 0.5f;  // m
    constexpr int kEase = 6;        // slices
    const int steps = int(std::ceil(engine::kPi * radius / kSlice)) + kEase - 1;
    const float sharpest = engine::kPi / float(steps - kEase + 1);
    Path points;
    Vec3 at(swing, 0, begins);
    float heading = 0;
    for (int i = 0; i < steps; ++i) {
      points.push_back(at);
      heading -= sharpest * float(std::min({i + 1, steps - i, kEase})) / kEase;
      at += Vec3(std::sin(heading), 0, std::cos(heading)) * kSlice;
    }
    points.push_back(at);
    return points;
  }
  Path Points() const {
    Path points{{0, 0, -kTail}};
    for (float z = 0; z < begins; z += kStep)
      points.emplace_back(swing * engine::SmoothStep(0, begins, z), 0, z);
    const Path half = HalfCircle();
    points.insert(points.end(), half.begin(), half.end());
    const Vec3 end = half.back();
    for (float way = kStep; way < swingBack + kStep; way += kStep) {
      points.emplace_back(engine::Lerp(end.x, lane, engine::SmoothStep(0, swingBack, way)), 0, end.z - way);
    }
    return points;
  }
};

bool IsFree(const Path& way, const engine::RigidBody& own) {
  using core::TagsLayers;
  static const engine::LayerMask mask =
      engine::LayerMask(TagsLayers::GetPhysicsLayerMask(TagsLayers::LayerIndex(TagsLayers::Vehicles))) |
      engine::LayerMask(TagsLayers::MaskOf({TagsLayers::LayerPlayer}));
  for (size_t i = 1; i < way.size(); ++i) {
    const auto along = engine::Quat::LookRotation((way[i] - way[i - 1]).Flat());
    const auto found = engine::ThePhysics().OverlapBox(way[i] + Vec3::Up() * kBumpers, kRoom, along, mask);
    if (std::ranges::any_of(found, [&](const engine::Found& one) { return one.body != &own; })) return false;
  }
  return true;
}

}  // namespace

Path FindTurnRound(const vehicles::TrafficCarDriverBrain& driver, std::span<const Vec3> lane) {
  const vehicles::VehicleMotionState motion = driver.Motion();
  const vehicles::TrafficVehicleMotor& motor = *driver.Motor();
  const Vec3 forward = motion.Rotation.Forward().Flat().Normalized(),
             right = Vec3::Cross(Vec3::Up(), forward);
  const float ground = motor.Route()->PositionAt(motor.Distance()).y;
  for (float swing : kSwings) {
    Turn turn{.swing = swing,
              .radius = motor.TurningRadius(),
              .begins = std::max(motor.ShortestSwing(swing), kStep)};
    auto isBehind = [&](Vec3 point) {
      const Vec3 way = point - motion.Position;
      turn.lane = Vec3::Dot(way, right);
      turn.swingBack = kGently * motor.ShortestSwing(swing - 2 * turn.radius - turn.lane);
      return Vec3::Dot(way, forward) < turn.begins - turn.swingBack - 2 * kStep;
    };
    const auto rest = std::ranges::find_if(lane, isBehind);
    if (rest == lane.end() || turn.lane > 0 || turn.lane < -kFurthestLane) continue;
    Path way = turn.Points();
    for (Vec3& point : way) {
      point = motion.Position + right * point.x + forward * point.z;
      point.y = ground;
    }
    if (!IsFree(way, *driver.GetVehicle()->GetRigidBody())) continue;
    way.insert(way.end(), rest, lane.end());
    return way;
  }
  return {};
}

}  // namespace npc
