#include "game/vehicles/features/input/flight_controls.h"

#include <cmath>

#include "engine/math/vec.h"
#include "engine/physics/rigid_body.h"
#include "game/vehicles/physics/aircraft/helicopter_controller.h"
#include "game/vehicles/physics/aircraft/simple_air_plane_controller.h"

namespace vehicles {

using engine::Clamp;

float LiftLever::InputFor(const HelicopterController& helicopter, float lever) {
  constexpr float kEagerness = 3;  // 1/s
  constexpr float kStands =
      0.2f;  // m/s: what sinks more slowly than that stands on something, and may rest there
  constexpr float kIdle = -0.05f;  // lets the skids settle
  const float share = std::max(std::fabs(lever) - kMiddle, 0.0f) / (1 - kMiddle);
  const float climb = std::copysign(share * kMostClimb, lever);
  if (helicopter.IsGrounded() && climb <= 0) return 0;
  const float now = helicopter.GetRigidBody()->Velocity().y;
  if (climb < 0 && now > -kStands) return kIdle;
  return helicopter.GetLiftInput(kEagerness * (climb - now));
}

float LiftLever::PositionFor(const HelicopterController& helicopter) {
  constexpr float kHovers = 0.5f;  // m/s
  const float climb = helicopter.GetRigidBody()->Velocity().y;
  return helicopter.IsGrounded() || std::fabs(climb) < kHovers ? 0 : PositionFor(climb);
}

float LiftLever::PositionFor(float climb) {
  const float share = std::min(std::fabs(climb) / kMostClimb, 1.0f);
  return std::copysign(kMiddle + share * (1 - kMiddle), climb);
}

engine::Vec2 Levelling(const SimpleAirPlaneController& plane) {
  constexpr float kGentle = 0.7f;  // of a full stick
  constexpr float kFullFrom = 12;  // degrees
  constexpr float kSteep = 35;     // degrees
  if (plane.IsGrounded()) return {};
  const engine::Quat rotation = plane.GetRigidBody()->Rotation();
  auto degrees = [](float height) { return std::asin(Clamp(height, -1.0f, 1.0f)) * engine::kRadToDeg; };
  auto push = [](float off) { return Clamp(off / kFullFrom, -1.0f, 1.0f) * kGentle; };
  const float rise = degrees(rotation.Right().y), climb = degrees(rotation.Forward().y);
  const float nose = push(climb - Clamp(climb, -kSteep, kSteep));
  // On its back both wings are level, too. Past the vertical it comes back the way it went.
  if (nose == 0 && rotation.Up().y < 0) return {rise < 0 ? -kGentle : kGentle, 0};
  return {push(rise), nose};
}

}  // namespace vehicles
