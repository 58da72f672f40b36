/*
 * Drives a car through set manoeuvres and reads times, distances, speeds and angles off it. Time
 * passes only in RunUntil, which asks its condition, steps one frame and adds up the heading. The
 * deriving class calls Begin first, and its setters work the controls. Distances along the road
 * count from a start point and yaw that CarryTo can move. Pedals often stay as a measurement left
 * them, and some callers build on that.
 */
#include "game/testing/vehicles/handling_trial.h"

#include "game/vehicles/physics/dynamics/drivetrain/motor.h"
#include "game/vehicles/physics/dynamics/stunts/stunt_detect.h"
#include "game/vehicles/physics/dynamics/wheels/wheel.h"
#include "game/vehicles/physics/proving_ground/track.h"

namespace vehicles::test {

using ::engine::Node;
using ::engine::Quat;
using ::engine::Vec3;

void HandlingTrial::Begin(::engine::test::TestEngine& engine, Node& car, float groundHeight, float step) {
  _engine = &engine, _car = car, _step = step;
  _start = car.Position().Flat() + Vec3::Up() * groundHeight;
  _startYaw = car.Rotation().Euler().y, _heading = 0;
}

// Sideways drift and height don't count, and behind the start it is negative.
float HandlingTrial::Along() const {
  return Vec3::Dot(Body().Position() - _start, Quat::Yaw(_startYaw).Forward());
}

// Laid out by the yaw of the start, not by where the car points now, and at the height of the
// start's ground.
Node& HandlingTrial::AddSlab(float ahead, Vec3 size, bool rises, float yaw) {
  const Vec3 foot = Root().Position().Flat() + Vec3::Up() * _start.y + Quat::Yaw(_startYaw).Forward() * ahead;
  return track::AddSlab(Root().GetScene(), {foot, Quat::Yaw(_startYaw + yaw)}, size, rises, 0xE6A78C);
}

void HandlingTrial::CarryTo(Vec3 ground, float yaw) {
  const Quat turn = Quat::Yaw(yaw - Root().Rotation().Euler().y);
  const Vec3 from = Body().Position();
  const Vec3 velocity = turn * Body().Velocity();
  // The car keeps its height above the ground, which is why the old start is still needed here and
  // replaced only at the end.
  Root().SetPose(ground + Vec3::Up() * (Body().Position().y - _start.y), turn * Root().Rotation());
  Body().SetVelocity(velocity);
  // Springs and tyres push at points that they remember from the step before.
  auto carried = [&](Vec3 point) { return Root().Position() + turn * (point - from); };
  for (Wheel* wheel : Chassis().wheels) {
    wheel->ForceApplicationPoint = carried(wheel->ForceApplicationPoint);
    wheel->ContactPoint.point = carried(wheel->ContactPoint.point);
  }
  _start = ground, _startYaw = yaw, _heading = 0;
}

// No straight is long enough for the fastest.
void HandlingTrial::KeepNearStart() {
  constexpr float kStraight = 250;  // m
  // Back to its own start, at the same speed and straight again: the road becomes a loop of 250 m.
  if (Along() > kStraight) CarryTo(_start, _startYaw);
}

void HandlingTrial::Run(float seconds, const std::function<void()>& eachStep) {
  RunUntil([&] { return eachStep ? (eachStep(), false) : false; }, seconds);
}

float HandlingTrial::RunUntil(const std::function<bool()>& condition, float seconds) {
  // Rounded, since a quotient like 49.99999 would otherwise lose a step; one second at 0.02 makes
  // 50.
  for (int steps = 0; steps < int(std::lround(seconds / _step)); ++steps) {
    // Asked before each frame, so a condition that holds already gives 0, and one that comes true
    // in the very last frame still counts as too late.
    if (condition()) return float(steps) * _step;
    BeforeStep();
    _engine->Frames(1, _step);
    // Adds the shortest way round, so whole turns pile up: from 350 to a yaw of 5 is 15 more,
    // which makes 365. It needs less than half a turn per step.
    _heading += ::engine::DeltaAngle(_heading, Root().Rotation().Euler().y - _startYaw);
  }
  return INFINITY;
}

void HandlingTrial::LetGo() {
  SetPedal(0), SetSteering(0);
  SetHandBrake(false), SetNitro(false);
}

// Half throttle at the wanted speed, full from 1 km/h below it, none from 1 km/h above. It never
// brakes.
void HandlingTrial::HoldSpeed(float speed) { SetPedal(::engine::Clamp01((speed - Speed()) * 0.5f + 0.5f)); }

void HandlingTrial::Cruise(float speed) {
  SetPedal(1);
  // A car that can't get there in 40 seconds goes on with the speed it has.
  RunUntil([&] { return KeepNearStart(), Speed() >= speed; }, 40);
  Run(1, [&] { HoldSpeed(speed); });
}

// --- measurements ---

float HandlingTrial::SecondsTo(float speed) {
  SetPedal(1);
  return RunUntil([&] { return Speed() >= speed; }, 30);
}

float HandlingTrial::TopSpeed(bool withNitro) {
  float most = 0;
  auto watch = [&] { KeepNearStart(), most = std::max(most, Speed()); };
  SetPedal(1);
  Run(30, watch);
  SetNitro(withNitro);
  if (withNitro) Run(7.9f, watch);
  return most;
}

float HandlingTrial::BrakingDistance(float speed) {
  Cruise(speed);
  Vec3 from = Body().Position();
  SetPedal(-1);
  // Watches the forward speed, because the same pedal drives backwards once the car has stopped.
  RunUntil([&] { return Chassis().localVelocity.z < 0.3f; }, 10);
  return Vec3::Distance(from, Body().Position());
}

float HandlingTrial::SecondsToRollOut(float speed) {
  Cruise(speed);
  LetGo();
  return RunUntil([&] { return Speed() < 0.5f; }, 60);
}

float HandlingTrial::ReverseSpeed() {
  SetPedal(-1);
  Run(7);
  return -Chassis().localVelocity.z * 3.6f;
}

float HandlingTrial::HillClimb(float degrees) {
  constexpr float kLength = 200, kUpTheHill = 20, kFoot = 10;
  const float slope = std::tan(degrees * ::engine::kDegToRad);
  AddSlab(kFoot, {20, kLength * slope, kLength}, true);
  // Sets the car 20 m up the slope: at 10 degrees that is 3.5 m above the foot, and 5 cm clear of
  // the surface.
  const Vec3 offset(0, kUpTheHill * slope + 0.05f, kFoot + kUpTheHill);
  Root().SetPose(Body().Position() + Quat::Yaw(_startYaw) * offset, Quat::FromEuler(-degrees, _startYaw, 0));
  Run(0.4f);
  const float from = Along();
  SetPedal(1);
  Run(6);
  // Metres on the map, not along the slope: 10 m driven up 30 degrees count as 8.7.
  return Along() - from;
}

float HandlingTrial::Creep(float seconds) {
  LetGo();
  const Vec3 from = Body().Position();
  Run(seconds);
  return Vec3::Distance(from, Body().Position());
}

HandlingTrial::Circle HandlingTrial::FullLock(float speed, float seconds) {
  // TopSpeed leaves the pedal down and the nitro pressed, and the turn relies on both.
  speed > 0 ? Cruise(speed) : void(TopSpeed(true));
  SetSteering(1);
  Circle circle{};
  Motor& motor = *Chassis().engine;
  Run(seconds, [&] {
    if (speed > 0) HoldSpeed(speed);
    // Refilled at each step, so that the nitro can't run dry in the middle of the circle.
    motor.boost = motor.maxBoost;
    circle.slide = std::max(circle.slide, Vec3::Angle(Root().Forward().Flat(), Body().Velocity().Flat()));
  });
  // Speed over turning rate: 20 m/s at 0.5 rad/s is a circle of 40 m.
  circle.radius = Body().Velocity().Length() / Body().AngularVelocity().y;
  circle.lean = std::asin(Root().Right().y) * ::engine::kRadToDeg;
  return circle;
}

float HandlingTrial::HandBrakeTurn(float speed) {
  Cruise(speed);
  SetPedal(0), SetSteering(1), SetHandBrake(true);
  Run(1);
  LetGo();
  Run(3);
  return Heading();
}

HandlingTrial::Jolt HandlingTrial::OverKerb(float speed, float yaw) {
  Cruise(speed);
  Run(1, [&] { HoldSpeed(speed); });
  AddSlab(9, {200, 0.15f, 200}, false, yaw);
  return OverWhatIsAhead(speed, 20 + speed / 4);
}

HandlingTrial::Jolt HandlingTrial::OverWhatIsAhead(float speed, float metres) {
  const float before = Speed(), end = Along() + metres;
  // The throttle holds the speed meanwhile, so the loss is the deepest dip and not what is missing
  // at the end.
  float least = before;
  RunUntil([&] { return HoldSpeed(speed), least = std::min(least, Speed()), Along() > end; }, 20);
  return {before - least, std::fabs(Heading())};
}

HandlingTrial::Jump HandlingTrial::OverRamp(float speed, float length, float height, float steeringInAir) {
  constexpr float kFoot = 10;
  Cruise(speed);
  AddSlab(kFoot, {8, height, length}, true);
  // With the throttle down on the way there, a strong car would meet it 10 km/h faster.
  const float foot = Along() + kFoot;
  RunUntil([&] { return HoldSpeed(speed), Along() >= foot; }, 5);
  return OverEdge(foot + length - Along(), steeringInAir);
}

HandlingTrial::Jump HandlingTrial::OverEdge(float ahead, float steeringInAir) {
  const float edge = Along() + ahead;
  SetPedal(1);
  // Past the edge and with no wheel touching; a hop on the ramp itself doesn't count.
  RunUntil([&] { return Along() > edge && !IsGrounded(); }, 5);
  RunUntil([&] { return SetSteering(std::fabs(Heading()) < 320 ? steeringInAir : 0), IsGrounded(); }, 8);
  SetSteering(0);
  // Taken at the first touch, while the landing speed is read 0.6 seconds later.
  const float flown = Along() - edge;
  Run(0.6f);
  return {flown, Speed(), Heading()};
}

float HandlingTrial::SecondsOffItsRoof() {
  Root().SetPose(Body().Position() + Vec3(0, 1.1f, 0), Quat::FromEuler(0, _startYaw, 180));
  Run(0.1f);
  // Upright means within some 26 degrees. If it never gets there, the sum stays infinite.
  return 0.1f + RunUntil([&] { return Root().Up().y > 0.9f && IsGrounded(); }, 8);
}

int HandlingTrial::CountStunts(const std::function<void()>& driving) {
  StuntCombo& combo = Root().Require<StuntDetect>().GetStunts();
  int most = 0;
  auto& onComplete = combo.GetStateController().OnComplete;
  // Writes to a local, so it must be removed before returning. A combo still open when the driving
  // ends isn't counted.
  const int listener = onComplete.Add([&] { most = std::max(most, combo.GetData().Count); });
  driving();
  onComplete.Remove(listener);
  return most;
}

}  // namespace vehicles::test
