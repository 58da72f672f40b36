/*
 * Flies a helicopter along the race's curve, or holds it at a point when it is not racing. On each
 * Fly the brain picks an aim and a speed, lets the obstacle avoidance change both, and splits the
 * result: the level part goes to the autopilot, the vertical part to the controller as lift input.
 * The autopilot is a component on the controller's node that turns the last velocity it was given
 * into force and rotation on every physics step, until it is cleared.
 */
#include "game/minigames/races/ai/race_helicopter_driver_brain.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/scene/damage/i_damage.h"
#include "game/vehicles/physics/aircraft/helicopter_controller.h"

namespace minigames {

using engine::Quat;
using engine::Vec3;
using vehicles::HelicopterController;
using Self = RaceHelicopterDriverBrain;

void RaceHelicopterAutopilot::Initialize(engine::RigidBody& body, scene::IDamage* damage,
                                         const Settings& settings) {
  // Only a pointer to the settings is kept, so they have to outlive this component or its next
  // Initialize.
  _body = body, _damage = damage, _settings = &settings;
  Clear();
}

void RaceHelicopterAutopilot::SetVelocity(Vec3 velocity, Vec3 heading) {
  _velocity = velocity, _heading = heading;
  SetEnabled(true);
}

void RaceHelicopterAutopilot::Clear() {
  SetEnabled(false);
  // The smoothed tilt would otherwise carry over into the next flight.
  _tilt = {};
}

void RaceHelicopterAutopilot::OnFixedUpdate() {
  if (_damage && _damage->IsDead()) return Clear();
  const Settings& s = *_settings;
  const Vec3 now = _body->Velocity().Flat();
  // Acceleration that closes the speed gap within the response time, plus what drag takes away. At
  // 20 m/s, wanting 30, with a response time of 0.5 s and a drag of 0.1, it is 20 + 2 = 22 m/s²
  // before the clamp.
  const Vec3 push = Vec3::ClampLength((_velocity - now) / s.VelocityResponseTime + now * _body->Drag(),
                                      s.FlightAcceleration);
  _body->AddForce(push, engine::ForceMode::Acceleration);
  // No heading means that he keeps the rotation he has; the push above still applies.
  if (_heading.SqrLength() < 0.01f) return;

  const float step = engine::TheClock().FixedDeltaTime();
  const Quat look = Quat::LookRotation(_heading), rotation = _body->Rotation();
  // The push as seen from the heading, scaled so that full acceleration gives MaxTilt. Half of it
  // straight ahead pitches him by half of MaxTilt, and a push to the side becomes roll.
  const Vec3 lean = look.Inverse() * push * (s.MaxTilt / s.FlightAcceleration);
  _tilt = engine::Vec2::Lerp(_tilt, {lean.z, -lean.x}, Self::Response(step, s.TiltResponseTime));
  const Quat smoothed = Quat::Slerp(rotation, look * Quat::FromEuler(_tilt.x, 0, _tilt.y),
                                    Self::Response(step, s.RotationResponseTime));
  // The smoothing alone would turn faster the further he is off, so the step is also capped by the
  // rotation speed.
  _body->MoveRotation(Quat::RotateTowards(rotation, smoothed, s.FlightRotationSpeed * step));
}

bool Self::CanFly(vehicles::IVehicle& vehicle) const {
  return vehicle.GetController<HelicopterController>() && vehicle.GetRigidBody();
}

void Self::OnBound(vehicles::IVehicle& vehicle) {
  _controller = vehicle.GetController<HelicopterController>();
  engine::Node& node = _controller->GetNode();
  _autopilot = node.GetComponent<RaceHelicopterAutopilot>();
  // An autopilot from an earlier binding is used again; two on one node would both push the body.
  if (!_autopilot) _autopilot = node.AddComponent<RaceHelicopterAutopilot>();
  _autopilot->Initialize(*_body, node.GetComponent<scene::IDamage>(), _control);
  _input.SetAccelerationAir(_controller->GetLiftInput(0));
}

void Self::OnUnbound() {
  // The component stays on the node after unbinding and would go on flying to its last velocity.
  // The next line only drops the reference to it.
  if (_autopilot) _autopilot->Clear();
  _autopilot.Clear();
  _controller.Clear();
}

void Self::PrepareFlight(float) {
  if (!HasVehicle()) return;
  _controller->PrepareFlight();
  _input.SetAccelerationAir(_controller->GetLiftInput(0));
}

void Self::OnStopped() {
  // Lets him glide out instead of stopping dead: at 20 m/s and a coast time of 1.5 s he holds 30 m
  // further on, at the height he has now.
  _holdPosition = _body->Position() + _body->Velocity().Flat() * _control.FinishCoastTime;
}

// After a jump to another place the old command and hold point no longer fit, and the vertical
// smoothing has to start from the speed the body really has.
void Self::OnMoved() {
  _autopilot->Clear();
  _verticalSpeed = _body->Velocity().y;
  _holdPosition = _body->Position();
}

// Slower in a turn, and before a slope that he could not follow.
float Self::GetRaceSpeed(Vec3 aim) const {
  const float turnPreview = _config.Route.TurnPreviewDistance;
  float speed = GetTurnSpeed(_body->Rotation().Forward().Flat(), (aim - _body->Position()).Flat(),
                             _navigation->DirectionAhead(turnPreview).Flat());
  const float preview = std::max(turnPreview, _navigation->LookAhead());
  // Samples the slope from where he is up to the preview distance, both ends included, so that a
  // short steep part ahead is not missed as easily.
  for (int i = 0; i <= VerticalPreviewSteps; ++i) {
    const float rise = _navigation->DirectionAhead(preview * float(i) / VerticalPreviewSteps).y;
    // Nearly level flight sets no limit and would divide by almost zero.
    if (std::fabs(rise) < 0.001f) continue;
    const float most = rise > 0 ? _control.ClimbSpeed : _control.DescentSpeed;
    // The rise is the vertical share of the direction. With a climb speed of 10, a factor of 0.9
    // and a rise of 0.3 he may fly 30 m/s.
    speed = std::min(speed, most * _control.VerticalTrackingSpeedFactor / std::fabs(rise));
  }
  return speed;
}

void Self::Fly(float deltaTime) {
  constexpr float kBelowCeiling = 0.5f;  // metres
  const Vec3 position = _body->Position();
  Vec3 aim = IsRacing() ? _navigation->GetTarget(_previousPosition) : _holdPosition;
  float speed = IsRacing()
                    ? GetRaceSpeed(aim)
                    : std::min(_control.HoverSpeed, (aim - position).Flat().Length() * _control.HoverGain);
  // The speed is passed by reference and may come back lower. The ceiling is kept a little under
  // the greatest hover height.
  aim = _avoidance->GetTarget(speed, aim, _controller->GetMaximumHoverHeight() - kBelowCeiling, deltaTime);

  const float fastest = _controller->GetMaximumSpeed();
  speed = std::min(speed, fastest);
  if (IsRacing()) {
    // While he is being pushed free the speed applies at once, without going through Approach.
    _targetSpeed = speed = std::min(_avoidance->IsSeparating() ? speed : Approach(speed, deltaTime), fastest);
  } else if (_avoidance->IsSeparating()) {
    // The hold point moves along with him, or he would fly straight back to what he was pushed
    // off.
    _holdPosition = position;
  }
  ApplyControls(aim, speed, deltaTime);
}

// In a race he keeps as high above the curve beside him as the aim lies above the curve there.
float Self::GetVerticalSpeed(Vec3 aim, Vec3 velocity) const {
  const float height = _body->Position().y;
  if (!IsRacing()) return (aim.y - height) * _control.AltitudeGain;
  const RaceAirSpline& spline = _track.Spline();
  const float offset = aim.y - spline.GetPosition(_navigation->ProjectAhead(aim)).y;
  const float here = spline.GetProgress(_navigation->Distance());
  const Vec3 along = spline.GetDirection(here);
  // The first term is the climb that following the curve itself takes, the second corrects the
  // height. With the curve at 50 m, an offset of 3 and a height of 51, the error is 2 m times the
  // gain.
  return along.y * Vec3::Dot(velocity, along) +
         _control.AltitudeGain * (spline.GetPosition(here).y + offset - height);
}

void Self::ApplyControls(Vec3 aim, float speed, float deltaTime) {
  const Vec3 way = aim - _body->Position();
  // When he hovers undisturbed the velocity shrinks with the distance, so he settles on the point,
  // and the speed passed in is not used.
  const Vec3 velocity = IsRacing() || _avoidance->IsSeparating()
                            ? way.Normalized() * speed
                            : Vec3::ClampLength(way * _control.HoverGain, _control.HoverSpeed);
  // On the spot he would turn after every centimetre that he drifts.
  constexpr float kSlowestHeading = 0.5f;  // m/s
  const Vec3 level = velocity.Flat();
  const bool isOnTheSpot = !IsRacing() && level.Length() < kSlowestHeading;
  _autopilot->SetVelocity(level, isOnTheSpot ? Vec3() : level.Normalized());

  // The limits differ for up and down, hence the negated descent speed as the lower one.
  const float wanted =
      engine::Clamp(GetVerticalSpeed(aim, velocity), -_control.DescentSpeed, _control.ClimbSpeed);
  _verticalSpeed = engine::Lerp(_verticalSpeed, wanted, Response(deltaTime, _control.VerticalResponseTime));
  const float most = _control.VerticalAcceleration;
  // The lift follows the gap between the smoothed and the real vertical speed: with a gain of 2,
  // wanting 3 m/s and climbing at 1, it asks for 4 m/s², if the limit allows that much.
  _input.SetAccelerationAir(_controller->GetLiftInput(
      engine::Clamp(_control.VerticalSpeedGain * (_verticalSpeed - _body->Velocity().y), -most, most)));
}

}  // namespace minigames
