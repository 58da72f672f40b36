/*
 * Drives a car that is under physics along the road by changes of velocity. A step checks its
 * input, looks up the road now and then, rights the car, and if it is close to the road and nearly
 * level goes on to push, steer and show its wheels. The commanded speed, acceleration, steering
 * and yaw lag live in `_support` from step to step, so Step has to run once per physics step.
 * Without support all of that is dropped.
 */
#include "game/vehicles/physics/traffic/traffic_recovery_drive.h"

#include "engine/physics/rigid_body.h"

namespace vehicles {

using engine::Clamp;
using engine::ForceMode;
using engine::kDegToRad;
using engine::MoveTowards;
using engine::Vec3;

namespace {

constexpr float kLongestStep = 0.1f;  // s
// Further from its place on the road than the first (m) the car is left alone; beyond the second or the tilt
// (degrees) it is only stood upright.
constexpr float kSupportedHeight = 1, kDrivingHeight = 0.5f, kDrivingTilt = 20;
constexpr float kMostVerticalSpeed = 0.5f;  // m/s
constexpr float kMostCorrection = 1.5f;     // rad/s in one step
constexpr float kSwayDamping = 1.75f;
constexpr float kCreepShare = 0.75f, kReverseShare = 0.4f;
constexpr float kSteerRate = 90;  // degrees a second
constexpr float kMostYawLag = 0.3f, kYawLagGain = 5;

float Within(float value, float limit) { return Clamp(value, -limit, limit); }

}  // namespace

void TrafficRecoveryDrive::Stop() {
  // Asked before the reset below wipes the flag, so that a presentation that was switched on is
  // also switched off.
  if (_support.Presenting) _presentation.Deactivate();
  _support = {};
}

bool TrafficRecoveryDrive::CanDrive(const TrafficControls& controls, float deltaTime, float maximumSpeed,
                                    float forwardTarget) const {
  // The comparisons reject NaN along with values out of range. A positive deltaTime matters most,
  // as Push divides by it.
  return !_body.IsKinematic() && _settings.IsValid() && _settings.Recovery.IsValid() && deltaTime > 0 &&
         deltaTime <= kLongestStep && std::isfinite(controls.acceleration) &&
         std::isfinite(controls.steering) && maximumSpeed >= 0 && maximumSpeed <= kMostTrafficSpeed &&
         std::isfinite(forwardTarget) && _body.Velocity().IsFinite() && _body.AngularVelocity().IsFinite();
}

void TrafficRecoveryDrive::Step(const TrafficControls& controls, float deltaTime, float maximumSpeed,
                                float forwardTarget) {
  if (!CanDrive(controls, deltaTime, maximumSpeed, forwardTarget)) return Stop();
  const engine::Quat rotation = _body.Rotation();
  // Between searches the last plane is kept. With an interval of 0.1 s and steps of 0.02 s, about
  // one step in five casts rays.
  if ((_support.Timer -= deltaTime) <= 0) {
    _support.Timer = _settings.ObstacleInterval;
    _support.Valid =
        _road.TryGetGround(_body.Position() - Vec3::Up() * _size.RideHeight, rotation, _support.Ground);
  }
  const Vec3 normal = _support.Ground.Normal;
  float heightError = std::fabs(_body.Position().y - _support.Ground.RestHeight(_size.RideHeight));
  // Measured against the road, or a car that climbs a bridge would count as airborne.
  float rising = std::fabs(Vec3::Dot(_body.Velocity(), normal));
  if (!_support.Valid || heightError > kSupportedHeight || rising > kMostVerticalSpeed) return Stop();

  const float tilt = Vec3::Angle(rotation.Up(), normal),
              turnRate = Vec3::Dot(normal, _body.AngularVelocity());
  StandUpright(tilt);
  if (heightError > kDrivingHeight || tilt > kDrivingTilt) {
    // The exchange switches the presentation off once, not in each step spent tilted. It also
    // makes the next driven step start afresh from the car's real motion.
    if (std::exchange(_support.Presenting, false)) _presentation.Deactivate();
    return;
  }

  const Vec3 forward = Vec3::ProjectOnPlane(rotation.Forward(), normal).Normalized();
  const float speed = Vec3::Dot(forward, _body.Velocity());
  // Commands start from what the car is doing, so taking over causes no jolt. This has to come
  // before Push and Steer, which move on from these values.
  if (!std::exchange(_support.Presenting, true)) {
    _support.Speed = speed;
    _support.Acceleration = 0;
    _support.TurnRate = turnRate;
    _presentation.Activate();
  }
  Push(controls, forward, deltaTime, maximumSpeed, forwardTarget);
  float curvature = Steer(controls.steering, speed, turnRate, deltaTime);
  _presentation.Step(engine::Quat::LookRotation(forward, normal), rotation, curvature, speed * deltaTime,
                     deltaTime, 0);
}

void TrafficRecoveryDrive::StandUpright(float tilt) {
  const Vec3 normal = _support.Ground.Normal, axis = Vec3::Cross(_body.Rotation().Up(), normal);
  Vec3 correction;
  // Below about 0.6 degrees of tilt the axis is too short to give a direction. Above it the
  // correction is twice the tilt: 10 degrees ask for 0.35 rad/s, and the limit is reached near 43.
  if (axis.SqrLength() > 0.0001f)
    correction = axis.Normalized() * std::min(2 * tilt * kDegToRad, kMostCorrection);
  // Only sway is damped; turning about the road's normal is left to Steer.
  correction -= Vec3::ProjectOnPlane(_body.AngularVelocity(), normal) * kSwayDamping;
  _body.AddTorque(Vec3::ClampLength(correction, kMostCorrection), ForceMode::VelocityChange);
}

float TrafficRecoveryDrive::TargetSpeed(const TrafficControls& controls, float maximumSpeed,
                                        float forwardTarget) const {
  const float throttle = Within(controls.acceleration, 1), share = throttle < 0 ? kReverseShare : 1;
  if (controls.braking) return 0;
  // With a speed limit, no throttle means holding the commanded speed, not coasting to a halt.
  if (maximumSpeed > 0 && throttle == 0) return _support.Speed;
  // A negative forwardTarget means there is none. Otherwise it holds for either sign of throttle,
  // which then sets just how fast the speed is approached.
  if (throttle != 0 && forwardTarget >= 0) return std::min(maximumSpeed, forwardTarget);
  // With a limit of 10, a throttle of -0.5 aims at -4; its size acts through the gain in Push.
  // Without a limit the size scales the target itself: for a recovery speed of 4, full throttle
  // gives 3 and full reverse -1.2.
  if (maximumSpeed > 0) return share * std::copysign(maximumSpeed, throttle);
  return share * throttle * _settings.Recovery.MaximumSpeed * kCreepShare;
}

void TrafficRecoveryDrive::Push(const TrafficControls& controls, Vec3 forward, float deltaTime,
                                float maximumSpeed, float forwardTarget) {
  const float throttle = Within(controls.acceleration, 1), speed = Vec3::Dot(forward, _body.Velocity());
  bool changesDirection = throttle * _support.Speed < 0 && std::fabs(speed) < _settings.Recovery.MaximumSpeed;
  // When the throttle turns against the command at low speed, the command drops to the real speed,
  // so the car need not first work off an old one.
  if (maximumSpeed > 0 && changesDirection) _support.Speed = speed;

  float target = TargetSpeed(controls, maximumSpeed, forwardTarget);
  float rate = speed * target < 0 || controls.braking ? _settings.Braking : _settings.Acceleration;
  float gain = maximumSpeed <= 0 || controls.braking ? 1 : std::fabs(throttle);
  _support.Speed = MoveTowards(_support.Speed, target, gain * rate * deltaTime);

  // The command never runs far ahead of a car that something holds back.
  float most = 2 * (controls.braking ? _settings.Braking : _settings.Acceleration);
  // Blocked at 0 with a command of 3 m/s and a step of 0.02 s, this would be 150 m/s²; with an
  // acceleration of 3 it is held to 6, and the command falls back to 0.12 m/s.
  float wanted = Within((_support.Speed - speed) / deltaTime, most);
  _support.Speed = speed + wanted * deltaTime;
  _support.Acceleration = MoveTowards(_support.Acceleration, wanted, _settings.Jerk * deltaTime);

  Vec3 right = Vec3::Cross(_support.Ground.Normal, forward);
  // Takes away sideways speed, but no more than the brakes could in this step, so a fast slide
  // fades over several steps.
  float grip = Within(Vec3::Dot(right, _body.Velocity()), _settings.Braking * deltaTime);
  _body.AddForce(forward * (_support.Acceleration * deltaTime) - right * grip, ForceMode::VelocityChange);
}

// Returns the curvature that the front wheels show.
float TrafficRecoveryDrive::Steer(float steering, float speed, float turnRate, float deltaTime) {
  _support.SteerAngle = MoveTowards(_support.SteerAngle, Within(steering, 1) * _settings.MaximumSteerAngle,
                                    kSteerRate * deltaTime);
  // Steered like a bicycle: 20 degrees on a wheelbase of 2.6 m give 0.14 per metre, which at 5 m/s
  // is a turn of 0.7 rad/s.
  float curvature = std::tan(_support.SteerAngle * kDegToRad) / _size.Wheelbase();
  float most = _settings.MaximumTurnRate * kDegToRad;
  // From rest the full turn rate takes a quarter of a second. In reverse the speed is negative and
  // the turn changes sides.
  _support.TurnRate = MoveTowards(_support.TurnRate, Within(speed * curvature, most), 4 * most * deltaTime);
  float error = _support.TurnRate - turnRate;
  // The lag adds up the missing turn and is cleared when the car barely moves, or it would swing
  // round on starting. At its limit of 0.3 it contributes 1.5 rad/s, the whole correction allowed.
  _support.Yaw = std::fabs(speed) < 0.1f ? 0 : Within(_support.Yaw + error * deltaTime, kMostYawLag);
  _body.AddTorque(_support.Ground.Normal * Within(error + kYawLagGain * _support.Yaw, kMostCorrection),
                  ForceMode::VelocityChange);
  return curvature;
}

}  // namespace vehicles
