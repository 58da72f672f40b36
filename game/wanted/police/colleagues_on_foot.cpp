#include "game/wanted/police/colleagues_on_foot.h"

#include <limits>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/npc/brain/npc_brain.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace wanted {

using engine::Vec3;

namespace {

constexpr int kPolice = 1;          // the faction
constexpr float kHalfWidth = 1.7f;  // m to each side that a car takes up

// Where a place lies along the bend that the vehicle is in, in metres; y is above it.
Vec3 AlongItsWay(vehicles::IVehicle& vehicle, Vec3 place, bool backwards) {
  const engine::RigidBody& body = *vehicle.GetRigidBody();
  const float way = backwards ? -1.0f : 1.0f;
  const float bend = way * body.AngularVelocity().y / std::max(body.Velocity().Length(), 1.0f);
  const Vec3 seen = vehicle.GetTransform()->ToLocal(place);
  return {seen.x - bend * seen.z * way * seen.z * way / 2, seen.y, seen.z * way};
}

}  // namespace

float SpeedBehind(float distance, float speed) {
  constexpr float kRoom = 3.6f, kBraking = 5;  // m, m/s2
  return 3.6f * (std::max(speed, 0.0f) + std::sqrt(2 * kBraking * std::max(distance - kRoom, 0.0f)));
}

float SpeedBefore(vehicles::IVehicle& vehicle, Vec3 place) {
  constexpr float kBerth = 2.5f;  // m: he may step back into the way
  const Vec3 at = AlongItsWay(vehicle, place, false);
  const bool isInTheWay = at.z > 0 && std::fabs(at.y) < 3 && std::fabs(at.x) < kBerth;
  return isInTheWay ? SpeedBehind(at.z, 0) : std::numeric_limits<float>::infinity();
}

float SpeedBehindColleagues(vehicles::IVehicle& vehicle, bool backwards) {
  constexpr float kReach = 45, kCalling = 12, kBeside = 3.2f;  // m ahead
  constexpr float kNear = 5;                                   // m to each side
  constexpr float kPast = 28;                                  // km/h at which he passes them: a car may skid
  constexpr float kAsideSpeed = 2.5f;                          // m/s
  float fastest = std::numeric_limits<float>::infinity();
  for (npc::NpcBrain* mind : npc::NpcTargets::Brains()) {
    if (mind->faction != kPolice || mind->IsDead()) continue;
    const Vec3 at = AlongItsWay(vehicle, mind->GetNode().Position(), backwards);
    const float ahead = at.z, aside = at.x;
    if (ahead < -kBeside || ahead > kReach || std::fabs(at.y) > 3 || std::fabs(aside) > kNear) continue;
    if (ahead < kCalling) fastest = std::min(fastest, kPast);
    if (std::fabs(aside) > kHalfWidth) continue;
    if (ahead > kBeside / 2) fastest = std::min(fastest, SpeedBehind(ahead, 0));
    if (ahead > kCalling) continue;
    const Vec3 out =
        vehicle.GetTransform()->Right().Flat().Normalized() * (aside < 0 ? -kAsideSpeed : kAsideSpeed);
    mind->Agent().Move(out * engine::TheClock().DeltaTime());
  }
  return fastest;
}

}  // namespace wanted
