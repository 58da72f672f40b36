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

constexpr int kPolice = 1;  // the faction

}  // namespace

float SpeedBehind(float distance, float speed) {
  constexpr float kRoom = 3.6f, kBraking = 5;  // m, m/s2
  return 3.6f * (std::max(speed, 0.0f) + std::sqrt(2 * kBraking * std::max(distance - kRoom, 0.0f)));
}

float SpeedBehindColleagues(vehicles::IVehicle& vehicle, bool backwards) {
  constexpr float kReach = 45, kCalling = 12, kBeside = 3.2f;  // m ahead
  constexpr float kHalfWidth = 1.7f, kNear = 5;                // m to each side
  constexpr float kPast = 28;                                  // km/h at which he passes them: a car may skid
  constexpr float kAsideSpeed = 2.5f;                          // m/s
  const engine::Node& node = *vehicle.GetTransform();
  const engine::RigidBody& body = *vehicle.GetRigidBody();
  const float way = backwards ? -1.0f : 1.0f;
  const float bend = way * body.AngularVelocity().y / std::max(body.Velocity().Length(), 1.0f);
  float fastest = std::numeric_limits<float>::infinity();
  for (npc::NpcBrain* mind : npc::NpcTargets::Brains()) {
    if (mind->faction != kPolice || mind->IsDead()) continue;
    const Vec3 seen = node.ToLocal(mind->GetNode().Position());
    const float ahead = seen.z * way, aside = seen.x - bend * ahead * ahead / 2;
    if (ahead < -kBeside || ahead > kReach || std::fabs(seen.y) > 3 || std::fabs(aside) > kNear) continue;
    if (ahead < kCalling) fastest = std::min(fastest, kPast);
    if (std::fabs(aside) > kHalfWidth) continue;
    if (ahead > kBeside / 2) fastest = std::min(fastest, SpeedBehind(ahead, 0));
    if (ahead > kCalling) continue;
    const Vec3 out = node.Right().Flat().Normalized() * (aside < 0 ? -kAsideSpeed : kAsideSpeed);
    mind->Agent().Move(out * engine::TheClock().DeltaTime());
  }
  return fastest;
}

}  // namespace wanted
