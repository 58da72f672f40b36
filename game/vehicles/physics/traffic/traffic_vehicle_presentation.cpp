/*
 * Measures the car from its wheels once, then turns distance and curvature into wheel spin,
 * steering and engine sound. Each step updates the sound at once but only adds to the motion owed
 * to the wheels, which is paid in one go when the viewer's distance is zero or the car leaves
 * traffic. Activate takes the steering over from the suspensions, and Deactivate hands it back.
 */
#include "game/vehicles/physics/traffic/traffic_vehicle_presentation.h"

#include "engine/audio/audio.h"
#include "engine/scene/node.h"
#include "game/vehicles/physics/dynamics/drivetrain/motor.h"
#include "game/vehicles/physics/dynamics/wheels/suspension.h"
#include "game/vehicles/physics/dynamics/wheels/wheel.h"

namespace vehicles {

using engine::kRadToDeg;
using engine::Quat;
using engine::Vec3;

namespace {

constexpr float kLeastSteer = 10, kMostSteer = 60;  // degrees
constexpr float kSteerRate = 90;                    // degrees a second
constexpr float kFullPitchSpeed = 20;               // m/s
constexpr float kPitchResponse = 8, kFadeRate = 4;  // per second
constexpr float kFullVolume = 0.7f;

}  // namespace

TrafficVehiclePresentation::TrafficVehiclePresentation(engine::Node& root, std::span<Wheel* const> wheels,
                                                       Motor& motor, float defaultMaximumSteer)
    : _root(root), _motor(motor), _engine(motor.GetNode().GetComponent<engine::AudioSource>()) {
  // Front and rear start at the wrong extremes, so the first wheel sets both.
  _size = {.Front = -kUnlimited, .Rear = kUnlimited};
  for (Wheel* wheel : wheels) {
    const Suspension& spring = *wheel->SuspensionParent;
    Vec3 center = root.ToLocal(wheel->Rim->Position());
    Quat neutral = Quat::FromEuler(spring.camberAngle, -spring.toeAngle * spring.flippedSideFactor, 0);
    _wheels.push_back(
        {wheel, center, root.Rotation().Inverse() * wheel->GetNode().Parent()->Rotation() * neutral});
    _size.Front = std::max(_size.Front, center.z);
    _size.Rear = std::min(_size.Rear, center.z);
    _size.Width = std::max(_size.Width, 2 * std::fabs(center.x) + wheel->tireWidth);
    // The mean height of the root above the ground: a radius of 0.35 m with the rim 0.3 m above
    // the root gives 0.05 m.
    _size.RideHeight += (wheel->Radius() - center.y) / float(wheels.size());
  }
  // A second pass, because CanSteer compares with the front and rear that the first one has just
  // found.
  float steer = 0;
  for (const WheelPose& pose : _wheels) {
    const Suspension& spring = *pose.wheel->SuspensionParent;
    if (CanSteer(pose))
      steer = std::max({steer, std::fabs(spring.steerRangeMin), std::fabs(spring.steerRangeMax)});
  }
  _size.MaximumSteerAngle = steer > 0 ? engine::Clamp(steer, kLeastSteer, kMostSteer) : defaultMaximumSteer;
}

// Only wheels ahead of the middle between the axles steer; a steered rear axle stays straight.
bool TrafficVehiclePresentation::CanSteer(const WheelPose& pose) const {
  const Suspension& spring = *pose.wheel->SuspensionParent;
  return pose.Center.z > (_size.Front + _size.Rear) / 2 && spring.steerEnabled && spring.steerRangeMax > 0;
}

void TrafficVehiclePresentation::Activate() {
  if (_engine) {
    _engine->SetEnabled(true);
    if (_engine->clip && !_engine->IsPlaying()) _engine->Play();
  }
  for (WheelPose& pose : _wheels)
    pose.Steering = CanSteer(pose) ? pose.wheel->SuspensionParent->steerDegrees : 0;
}

void TrafficVehiclePresentation::Deactivate() {
  // Pays the spin still owed without touching the pose, which is settled wheel by wheel below.
  ApplyWheels(false);
  _paused = false;
  _volumeGain = 1;
  _motor.TargetPitch = 0;
  if (_engine) _engine->SetEnabled(false);
  for (const WheelPose& pose : _wheels) {
    // Whoever drives it next goes on from where the wheels point.
    pose.wheel->SuspensionParent->steerDegrees = pose.Steering;
    // A rolling car rests on its rims' places. Left in a lean it would stand askew, and never fit its route again.
    pose.wheel->Rim->SetPosition(_root.ToWorld(pose.Center));
  }
}

void TrafficVehiclePresentation::Step(const Quat& roadRotation, const Quat& bodyRotation, float curvature,
                                      float distance, float deltaTime, float viewerDistanceSquared) {
  UpdateAudio(distance, deltaTime, viewerDistanceSquared);
  // Distance, turn and time add up, while curvature and road are simply the latest. So fifty steps
  // of 0.2 m become one spin of 10 m.
  _pending = {_pending.Distance + distance, _pending.Turn + curvature * distance,
              _pending.Elapsed + deltaTime, curvature, bodyRotation.Inverse() * roadRotation};
  if (viewerDistanceSquared == 0) ApplyWheels(true);
}

void TrafficVehiclePresentation::ApplyWheels(bool updatePose) {
  // Nothing is owed, for instance when Deactivate follows a step that has already moved the
  // wheels.
  if (_pending.Elapsed <= 0) return;
  for (WheelPose& pose : _wheels) {
    if (updatePose) Steer(pose);
    // The inner wheels of a bend have the shorter way.
    Wheel& wheel = *pose.wheel;
    // 10 m at a curvature of 0.05 make a turn of 0.5 rad. A wheel at x = 0.8 m then rolls 9.6 m,
    // and with a radius of 0.32 m that is 30 rad. The least radius guards the division.
    float spin =
        (_pending.Distance - pose.Center.x * _pending.Turn) / std::max(wheel.Radius(), 0.05f) * kRadToDeg;
    Quat turn = Quat::AngleAxis(spin * wheel.SuspensionParent->flippedSideFactor, Vec3::Forward());
    // Normalised each time, or rounding errors would pile up over many turns.
    wheel.Rim->SetLocalRotation((wheel.Rim->LocalRotation() * turn).Normalized());
  }
  _pending = {};
}

// The wheels stay square to the road while the body sways.
void TrafficVehiclePresentation::Steer(WheelPose& pose) {
  if (CanSteer(pose)) {
    // Each wheel gets its own angle around the common centre of the bend. With curvature 0.1 and a
    // wheelbase of 2.5 m, the wheel at x = 0.75 m points 15.1 degrees and the one at -0.75 m 13.1.
    // The floor of 0.25 keeps the divisor positive in very tight bends.
    float curvature = _pending.Curvature;
    float angle =
        std::atan(curvature * _size.Wheelbase() / std::max(1 - curvature * pose.Center.x, 0.25f)) * kRadToDeg;
    if (pose.wheel->SuspensionParent->steerInverted) angle = -angle;
    angle = engine::Clamp(angle, -_size.MaximumSteerAngle, _size.MaximumSteerAngle);
    // Uses all the time since the wheels were last moved, so a long pause allows a large turn at
    // once.
    pose.Steering = engine::MoveTowards(pose.Steering, angle, kSteerRate * _pending.Elapsed);
  }
  pose.wheel->GetNode().SetRotation(_root.Rotation() * _pending.LocalRoad * Quat::Yaw(pose.Steering) *
                                    pose.Rotation);
  pose.wheel->Rim->SetPosition(_root.ToWorld(_pending.LocalRoad * pose.Center));
}

void TrafficVehiclePresentation::UpdateAudio(float distance, float deltaTime, float viewerDistanceSquared) {
  // A sound that is not fully spatial can be heard at any distance, so the range does not count
  // for it.
  const bool audible = viewerDistanceSquared <= 0 ||
                       (_engine && (_engine->spatialBlend < 0.99f ||
                                    viewerDistanceSquared <= _engine->maxDistance * _engine->maxDistance));
  // A full fade takes a quarter of a second.
  _volumeGain = engine::MoveTowards(_volumeGain, audible ? 1 : 0, kFadeRate * deltaTime);
  const bool silent = _volumeGain == 0 && !audible;
  // The exchange makes pause and resume happen only when the state changes, not in every step.
  if (std::exchange(_paused, silent) != silent && _engine) silent ? _engine->Pause() : _engine->UnPause();
  if (silent) return;

  float effort = engine::Clamp01(distance / deltaTime / kFullPitchSpeed);
  // The exponential makes the response independent of the step length; 0.02 s closes about 15
  // percent of the difference.
  _motor.TargetPitch = engine::Lerp(_motor.TargetPitch, effort, 1 - std::exp(-kPitchResponse * deltaTime));
  if (!_engine) return;
  _engine->pitch = engine::Lerp(_motor.minPitch, _motor.maxPitch, _motor.TargetPitch);
  // The gain multiplies last, so a fade gets below the motor's minimum volume.
  _engine->volume = std::max(_motor.minVolume, kFullVolume * _motor.TargetPitch) * _volumeGain;
}

}  // namespace vehicles
