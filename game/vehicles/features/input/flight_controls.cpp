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

float LevellingRoll(const SimpleAirPlaneController& plane) {
  constexpr float kGentle = 0.7f;  // of a full stick
  constexpr float kFullFrom = 12;  // degrees
  if (plane.IsGrounded()) return 0;
  const engine::Quat rotation = plane.GetRigidBody()->Rotation();
  const float rise = std::asin(Clamp(rotation.Right().y, -1.0f, 1.0f)) * engine::kRadToDeg;
  if (rotation.Up().y < 0) return rise < 0 ? -kGentle : kGentle;  // on its back both wings are level, too
  return Clamp(rise / kFullFrom, -1.0f, 1.0f) * kGentle;
}

}  // namespace vehicles
