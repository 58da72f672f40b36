/*
 * Turns a path into steering, throttle and brake, once per frame. FollowPath works out steering
 * and acceleration from the path, then lets the overturn, obstacle and stuck checks run and writes
 * the result to Input last. The checks share _steering and _acceleration, so a later one overrides
 * an earlier one: backing out wins over a dodge, and a dodge wins over the path. Dodging and
 * reversing run on timers that outlast the frame which started them.
 */
#include "game/vehicles/features/ai/car_driver_brain.h"

#include <array>

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/vehicles/features/driving/driver_settings.h"

namespace vehicles {

using engine::Clamp01;
using engine::TheRandom;
using engine::Vec3;

namespace {

constexpr float kStanding = 1;  // km/h
constexpr float kStuckReverseAccel = 0.4f;
constexpr float kStuckExtraTime = 0.3f;  // s that each further attempt lasts longer
// About 37 degrees to either side of straight ahead.
constexpr float kAhead = 0.8f;           // cosine of the cone in which obstacles count
constexpr float kProximityWeight = 0.7f;
constexpr size_t kMostObstacles = 6;

// 0 from `range` away, 1 when it is there.
float Nearness(float distance, float range) { return range == 0 ? 0 : Clamp01(1 - distance / range); }

}  // namespace

void GroundVehicleDriverBrain::FollowPath(float deltaTime) {
  if (!Waypointer.HasWaypoints()) {
    _isMoving = false;
    return;
  }
  Waypointer.Update(CurrentPosition);
  const Vec3 forward = VehicleTransform->Forward(), target = GetTargetPosition();
  const bool rollsBack = Vec3::Dot(forward, VehicleRigidbody->Velocity().Normalized()) < 0;
  // GetSpeed is given a sign here, so that a car rolling backwards counts as too slow and gets
  // throttle instead of brake.
  const float speed = rollsBack ? -Vehicle->GetSpeed() : Vehicle->GetSpeed();
  const float wanted = GetPathSpeed(forward, VehicleRigidbody->AngularVelocity());
  const float gain = wanted > speed ? Settings->accelerationSensitivity * _temperament.accelPercent
                                    : Settings->brakeSensitivity * _temperament.brakePercent;
  _steering = SteeringTowards(target);
  // At 38 km/h with 40 wanted and a gain of 0.25 this gives 0.5; large differences end at full
  // throttle or full reverse.
  _acceleration = engine::Clamp((wanted - speed) * gain, -1.0f, 1.0f);
  _braking = false;

  CheckArrival(speed, Vec3::Dot(target - CurrentPosition, forward) > 0);
  if (!HasVehicle()) return;  // whoever heard of the arrival has taken him out
  CheckOverturnState(deltaTime);
  CheckObstaclesState(deltaTime);
  // Has to come after the obstacle check, or a dodge would replace the steering he backs out with.
  CheckStuckState(deltaTime);

  Input.SetSteering(_steering);
  Input.SetAcceleration(_acceleration);
  Input.SetBraking(_braking);
}

void GroundVehicleDriverBrain::Stop() {
  // Steering is left as it was last set.
  Input.SetBraking(Vehicle->GetSpeed() > kStanding);
  Input.SetAcceleration(0);
}

void GroundVehicleDriverBrain::CheckArrival(float signedSpeed, bool targetAhead) {
  if (Waypointer.IsLooped() ||
      Vec3::Distance(CurrentPosition, Waypointer.LastWaypoint()) > Settings->reachRadius) {
    return;
  }
  // With BrakeOnReach he goes on moving inside the radius until he is down to 1 km/h, and only
  // then is the arrival announced. Without it the first frame inside the radius is the arrival.
  _isMoving = BrakeOnReach && signedSpeed > kStanding;
  _braking = _isMoving && targetAhead;
  if (!_isMoving) ReachedDestination(*this);
}

void GroundVehicleDriverBrain::DrawTemperament() {
  const DriverSettings& s = *Settings;
  float now = engine::TheClock().Time();
  // The drawn percentages hold until the clock has passed nextChangeTime; drawing in each frame
  // would make the throttle jitter.
  if (_temperament.nextChangeTime >= now) return;
  _temperament = {now + TheRandom().Range(s.minConstantSpeedDuration, s.maxConstantSpeedDuration),
                  TheRandom().Range(s.minMaxSpeedPercent, s.maxMaxSpeedPercent),
                  TheRandom().Range(s.minAccelPercent, s.maxAccelPercent),
                  TheRandom().Range(s.minBrakePercent, s.maxBrakePercent)};
}

float GroundVehicleDriverBrain::GetPathSpeed(Vec3 direction, Vec3 angularVelocity) {
  const DriverSettings& s = *Settings;
  DrawTemperament();

  float caution = 0;
  // Zero switches the caution for bends off and keeps the divisions below from dividing by zero.
  if (s.cautiousMaxAngle != 0) {
    TurnPrediction turn =
        Waypointer.GetTurnPrediction(CurrentPosition, direction, s.cautiousTurnDistance, s.cautiousMaxAngle);
    // With limits of 50 degrees and 40 m, a bend of 25 degrees at 10 m gives 0.5 * 0.75 = 0.375.
    float bend = Clamp01(turn.Angle / s.cautiousMaxAngle) * Nearness(turn.Distance, s.cautiousTurnDistance);
    float spin = Clamp01(angularVelocity.Length() * s.cautiousAngularVelocityFactor / s.cautiousMaxAngle);
    caution = std::max(bend, spin);
  }
  if (Waypointer.HasWaypoints() && !Waypointer.IsLooped()) {
    // Measured in a straight line, not along the path.
    float toTheEnd = Vec3::Distance(CurrentPosition, Waypointer.LastWaypoint());
    caution = std::max(caution, Nearness(toTheEnd, s.cautiousStopDistance));
  }
  float maxSpeed = s.maxSpeed * _temperament.maxSpeedPercent;
  // For a maxSpeed of 60, a factor of 0.25 and a caution of 0.5 the desired speed is 37.5. An
  // override of GetDesiredSpeed gets the unreduced maximum as well and may choose between them.
  return GetDesiredSpeed(maxSpeed, engine::Lerp(maxSpeed, maxSpeed * s.cautiousSpeedFactor, caution));
}

bool GroundVehicleDriverBrain::ObserveTrafficObstacles(float deltaTime) {
  if (!Waypointer.HasWaypoints()) return false;
  // The dodge is worked out against _steering, which FollowPath does not refresh here. Nothing is
  // written to the steering of Input, though an obstacle may still set off Honk.
  _steering = SteeringTowards(GetTargetPosition());
  CheckObstaclesState(deltaTime);
  return _obstacleAhead;
}

void GroundVehicleDriverBrain::CheckObstaclesState(float deltaTime) {
  // No search takes place during a dodge, so _obstacleAhead keeps its value until the first search
  // after it.
  if (_dodgeTimer > 0) {
    _dodgeTimer -= deltaTime;
    _steering = _dodgeSteering;
    return;
  }
  if ((_obstacleCheckTimer += deltaTime) < Settings->checkObstacleFrequency) return;
  _obstacleCheckTimer = 0;

  const Obstacle obstacle = FindObstacle();
  // A real obstacle scores 0 or more, so the initial -1 means that none was found.
  _obstacleAhead = obstacle.score >= 0;
  if (!_obstacleAhead) return;
  // A nearer obstacle gets a longer dodge, but a softer one.
  _dodgeTimer = obstacle.proximity * Settings->dodgeObstacleTime;
  // Up to a proximity of 0.5 he swerves with full strength; at 0.8 it is 0.7 of it.
  float swerve = Clamp01(1.5f - obstacle.proximity) * Settings->dodgeObstacleMaxSteering;
  // Something to the left or dead ahead sends him right, something to the right sends him left. If
  // the path already steers harder that way, its value stays.
  _dodgeSteering = obstacle.side <= 0 ? std::max(_steering, swerve) : std::min(_steering, -swerve);
  if (TheRandom().Value() <= Settings->useHornChance) Honk();
}

// The nearest and most central of what lies ahead.
GroundVehicleDriverBrain::Obstacle GroundVehicleDriverBrain::FindObstacle() {
  // With room for the vehicle's own colliders, which would otherwise crowd out everything else.
  std::array<engine::Found, 4 * kMostObstacles> around;
  const float radius = Settings->checkObstacleRadius;
  auto mask = engine::LayerMask(Settings->checkObstaclesLayerMask.mask);
  size_t count = size_t(engine::ThePhysics().OverlapSphere(CurrentPosition, radius, mask, around));

  Obstacle worst;
  for (const engine::Found& found : std::span(around).first(count)) {
    // Colliders without a body are passed over, and so are those of his own vehicle.
    if (!found.body || VehicleRigidbody == found.body) continue;
    Vec3 offset = found.body->Position() - CurrentPosition, direction = offset.Normalized();
    if (Vec3::Dot(VehicleTransform->Forward(), direction) < kAhead || !ShouldAvoidObstacle(*found.collider))
      continue;
    Obstacle obstacle{Nearness(offset.Length(), radius), Vec3::Dot(VehicleTransform->Right(), direction)};
    // Being central counts for more than being near: dead ahead at half the radius scores 0.35 + 1
    // = 1.35, right at the car but with a side of 0.5 only 0.7 + 0.5 = 1.2.
    obstacle.score = obstacle.proximity * kProximityWeight + (1 - std::fabs(obstacle.side));
    if (obstacle.score >= worst.score) worst = obstacle;
  }
  return worst;
}

bool GroundVehicleDriverBrain::IsBlockedBehind(uint32_t layers) const {
  constexpr float kWidth = 0.9f, kReach = 3;  // m, with half of the car
  engine::Hit behind;
  // The sphere starts one radius above CurrentPosition, so its lowest point is level with it.
  return engine::ThePhysics().SphereCast(CurrentPosition + Vec3::Up() * kWidth, kWidth,
                                         -VehicleTransform->Forward(), kReach, layers, &behind);
}

void GroundVehicleDriverBrain::CheckStuckState(float deltaTime) {
  if (_reverseTimer > 0) {
    _reverseTimer -= deltaTime;
    _acceleration = -kStuckReverseAccel;
    _steering = _reverseSteering;
    return;
  }
  // Stands still while he reverses, so it is still over the limit when an attempt ends. A single
  // frame at sufficient speed clears it, and the count of attempts with it.
  _stuckTimer = GetStuckSpeed(deltaTime) < Settings->minStuckSpeed ? _stuckTimer + deltaTime : 0;
  if (_stuckTimer < Settings->maxStuckTime) {
    _reverseAttempts = 0;
    return;
  }
  // If it is still slow after this attempt the next follows at once, longer and to the other side.
  _reverseSteering = -_reverseSteering;
  // With a maxReverseTime of 1 s the attempts last 1, 1.3 and 1.6 s. The reversing itself begins
  // in the next frame.
  _reverseTimer = Settings->maxReverseTime + float(_reverseAttempts) * kStuckExtraTime;
  // With a maximum of 3, the fourth time round asks for a reset instead of backing out again.
  if (++_reverseAttempts <= Settings->maxStuckReverseAttempts) return;
  _reverseTimer = _stuckTimer = 0;
  _reverseAttempts = 0;
  Input.OnResetVehicle();
}

}  // namespace vehicles
