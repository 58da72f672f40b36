/*
 * Flies an aircraft through the same stick, lever and rudder that a player touches. Follow and
 * Land choose a course in each frame, and FlyHelicopter or FlyPlane turns it into positions of the
 * controls, measured against how the body moves now. Both errands end by letting go and running
 * one more frame. What he is busy with is noted on the way, so that Where can tell it after a
 * failure.
 */
#include "game/testing/vehicles/pilot.h"

#include <fmt/format.h>

#include "engine/math/measures.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "engine/ui/box.h"
#include "engine/ui/controls.h"
#include "engine/ui/ui.h"
#include "game/vehicles/features/input/flight_controls.h"
#include "game/vehicles/physics/aircraft/helicopter_controller.h"
#include "game/vehicles/physics/aircraft/simple_air_plane_controller.h"

namespace game::test {

using engine::Clamp;
using engine::kRadToDeg;

namespace {

constexpr float kKmh = 3.6f;         // in one m/s
constexpr float kClimb = 7;          // m/s at most, up and down, in a helicopter
constexpr float kSteepest = 25;      // degrees of a plane's climb or dive
constexpr float kClearOfGround = 8;  // metres above its start before a plane turns

// Rounding can push the value just past 1, where asin gives no number.
float RiseOf(Vec3 way) { return std::asin(Clamp(way.Normalized().y, -1.0f, 1.0f)) * kRadToDeg; }

}  // namespace

std::string Pilot::Where() const {
  const Vec3 at = _driver.Position();
  return fmt::format("He was {}, {} at ({:.1f}, {:.1f}, {:.1f}), facing {:.0f} degrees, at {:.0f} km/h.",
                     _doing, _driver.Vehicle() ? "flying" : "on foot", at.x, at.y, at.z, _driver.Yaw(),
                     _driver.Speed());
}

// Needs a vehicle; the callers make sure of one first.
bool Pilot::IsInHelicopter() const {
  return _driver.Vehicle()->GetVehicleType() == vehicles::VehicleType::Helicopter;
}

// --- his fingers ---

void Pilot::SetLever(const char* name, float value) {
  engine::Node* element = engine::TheUi().FindElement(name);
  if (!element) return _lever.Lift();
  // The first call only puts the finger down. The value counts from the next call on, so one call
  // alone doesn't move the lever to it.
  if (!_lever.IsDown()) return _lever.Rest(engine::TheUi().TapPoint(name));
  auto& slider = element->Require<engine::Slider>();
  engine::Box& track = *slider.handle->ParentBox();
  const engine::Rect area = track.LocalRect();
  _lever.Rest(track.ToScreen(
      {area.x + area.width * engine::InverseLerp(slider.Min(), slider.Max(), value), area.Center().y}));
}

void Pilot::LetGo() {
  _lever.Lift();
  _driver.LetGo();
}

// It only pushes the way it looks, so he looks where the push is missing; the air alone brakes it.
void Pilot::FlyHelicopter(Vec3 velocity) {
  constexpr float kEagerness = 1.2f;  // 1/s
  constexpr float kFullTurn = 25;     // degrees off at which he turns all he can
  constexpr float kSwing = 0.3f;      // seconds for which it goes on turning
  auto& helicopter = *_driver.Vehicle()->GetController<vehicles::HelicopterController>();
  const engine::RigidBody& body = *helicopter.GetRigidBody();
  const Vec3 now = body.Velocity();

  // The acceleration that closes the gap in speed, plus what drag eats: at 20 m/s and a drag of
  // 0.5, 10 m/s² just to keep going.
  Vec3 push = ((velocity - now) * kEagerness + now * body.Drag()).Flat();
  const Vec3 way = velocity.Flat().Normalized();
  const float ahead = Vec3::Dot(push, way);
  // Raises the part along the course to the length of the push, so he looks at most 45 degrees off
  // it and doesn't turn round to slow down. A push of 3 sideways and 4 backwards gives 5 ahead, 31
  // degrees off.
  const Vec3 look = push + way * (std::max(ahead, push.Length()) - ahead);
  const float off = way == Vec3() ? 0 : engine::DeltaAngle(_driver.Yaw(), YawOf(look));
  // Takes off the angle it will still swing: 30 degrees off while turning at 20 a second gives (30
  // - 6) / 25 = 0.96.
  const float turn = (off - body.AngularVelocity().y * kRadToDeg * kSwing) / kFullTurn;
  const float thrust =
      way == Vec3() ? 0 : Vec3::Dot(push, body.Rotation().Forward()) / helicopter.forwardForce;
  _driver.Push("Fly", {Clamp(turn, -1.0f, 1.0f), engine::Clamp01(thrust)});
  SetLever("Lift", vehicles::LiftLever::PositionFor(Clamp(velocity.y, -kClimb, kClimb)));
}

// With level wings, by rudder and elevator.
void Pilot::FlyPlane(Vec3 direction, float speed) {
  constexpr float kFullStick = 8, kRudderFrom = 2;  // degrees off
  auto& plane = *_driver.Vehicle()->GetController<vehicles::SimpleAirPlaneController>();
  const engine::Quat rotation = plane.GetRigidBody()->Rotation();
  const float off = engine::DeltaAngle(_driver.Yaw(), YawOf(direction));
  // Nose at 10 degrees with 4 wanted is 6 too high, three quarters of the stick. Steep courses are
  // cut to 25 degrees.
  const float tooHigh = RiseOf(rotation.Forward()) - Clamp(RiseOf(direction), -kSteepest, kSteepest);
  _driver.Push("Fly", Vec2(RiseOf(rotation.Right()), tooHigh) / kFullStick);
  // Within 2 degrees neither rudder is held, which keeps him from swinging to and fro.
  _driver.Hold(off > kRudderFrom ? "RudderRight" : off < -kRudderFrom ? "RudderLeft" : nullptr);
  SetLever("Throttle", plane.GetThrottleInput(speed));
}

void Pilot::FlyTowards(Vec3 aim, float kmh) {
  if (!_driver.Vehicle()) return LetGo();
  const Vec3 way = aim - _driver.Position();
  if (!IsInHelicopter()) return FlyPlane(way, kmh / kKmh);
  FlyHelicopter(way.Normalized() * (kmh / kKmh));
}

// --- errands ---

bool Pilot::Until(double seconds, const std::function<bool()>& step) {
  // Losing the vehicle ends the wait at once, and the second check turns that into a failure. The
  // step can therefore count on having one.
  return _game.engine.RunUntil([&] { return !_driver.Vehicle() || step(); }, seconds) && _driver.Vehicle();
}

bool Pilot::Follow(const std::vector<Vec3>& route, float kmh, double seconds, float reach) {
  if (!_driver.Vehicle() || route.empty()) return false;
  const Vec3 start = _driver.Position(), runway = engine::Quat::Yaw(_driver.Yaw()).Forward();
  bool isTakingOff = _driver.Vehicle()->IsGrounded();
  size_t next = 0;
  const bool arrived = Until(seconds, [&] {
    const Vec3 here = _driver.Position();
    // Once over it stays over, even if he sinks again. With a first point at 40 m and a reach of
    // 12, a helicopter climbs to 34 m.
    isTakingOff =
        isTakingOff && here.y < (IsInHelicopter() ? route[0].y - reach / 2 : start.y + kClearOfGround);
    while (next < route.size() && Vec3::Distance(here, route[next]) < reach) ++next;
    if (next == route.size()) return true;
    _doing = isTakingOff ? "taking off" : fmt::format("on his way to point {}", next);
    // Added to his own position, so it is a fixed direction: for a plane about 17 degrees up,
    // along the way it faced at the start.
    const Vec3 up = IsInHelicopter() ? Vec3::Up() : runway + Vec3::Up() * 0.3f;
    FlyTowards(isTakingOff ? here + up : route[next], kmh);
    return false;
  });
  LetGo();
  _game.engine.Frames(1);
  return arrived;
}

bool Pilot::Land(Vec3 ground, double seconds) {
  constexpr float kApproach = 24, kAboveSpot = 2.5f;  // m/s; metres
  _doing = "landing";
  const Vec3 runway = (ground - _driver.Position()).Flat().Normalized();
  bool isAbove = false, isDown = false;
  const bool stands = Until(seconds, [&] {
    const Vec3 way = ground - _driver.Position();
    // Remembered, so that a bounce doesn't start the approach again.
    isDown = isDown || _driver.Vehicle()->IsGrounded();
    if (IsInHelicopter()) {
      // It drifts on until the air has stopped it.
      const engine::RigidBody& body = *_driver.Vehicle()->GetRigidBody();
      // Velocity over drag is how far it still drifts: 10 m/s at 0.5 means 20 m. He therefore
      // stops pushing well before the spot.
      isAbove = isAbove || (way - body.Velocity() / body.Drag()).Flat().Length() < kAboveSpot;
      // Sinks only within 10 m of the spot, slower the lower it is, but at least 1 m/s; farther
      // off it holds its height.
      const float sink = way.Flat().Length() < 4 * kAboveSpot ? std::min(way.y / 2, -1.0f) : 0;
      FlyHelicopter(isAbove ? Vec3(0, sink, 0) : Vec3::ClampLength(way.Flat() / 3, kApproach));
      // Overrides the lever that FlyHelicopter has just set, to press it down for the last bit.
      if (isAbove && body.Velocity().Length() < 0.3f && way.y > -2.5f) SetLever("Lift", -0.3f);
    } else if (isDown) {
      LetGo();  // the throttle runs back by itself
    } else {
      constexpr float kFlare = 4, kLastSink = -0.05f;  // metres; metres down for each one ahead
      constexpr float kAboveStall = 9;                 // m/s
      const float stall =
          _driver.Vehicle()->GetController<vehicles::SimpleAirPlaneController>()->takeOffSpeed;
      // Down to 4 m he aims at the spot, then along the runway with hardly any sink. Aiming on
      // would make him dive or turn as he passes over it.
      FlyPlane(way.y > -kFlare ? runway + Vec3::Up() * kLastSink : way, stall + kAboveStall);
    }
    return isDown && std::fabs(_driver.Speed()) < 1;
  });
  LetGo();
  _game.engine.Frames(1);
  return stands;
}

}  // namespace game::test
