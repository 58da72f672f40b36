/*
 * Steers a plane after a moving aim: along the route while he races, round a circle behind the
 * finish afterwards. Fly picks aim and speed, lets the avoidance bend the aim and passes it to
 * ApplyControls, which turns the error in direction into turn rates for _input. OnStopped and
 * OnMoved lay out the circle that GetOrbitTarget follows. The rates carry over between calls, so
 * they go back to zero when a flight is prepared and when the plane is moved or unbound.
 */
#include "game/minigames/races/ai/race_plane_driver_brain.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "game/vehicles/physics/aircraft/simple_air_plane_controller.h"

namespace minigames {

using engine::Quat;
using engine::Vec3;
using vehicles::SimpleAirPlaneController;
using Self = RacePlaneDriverBrain;

bool Self::CanFly(vehicles::IVehicle& vehicle) const {
  return vehicle.GetController<SimpleAirPlaneController>() && vehicle.GetRigidBody();
}

void Self::OnBound(vehicles::IVehicle& vehicle) {
  _controller = vehicle.GetController<SimpleAirPlaneController>();
}

void Self::OnUnbound() {
  _controller.Clear();
  SetTurnRates({});
}

void Self::PrepareFlight(float speed) {
  // Without a vehicle _controller is not set, so the next line would have nothing to call.
  if (!HasVehicle()) return;
  _controller->PrepareFlight(speed);
  _input.SetAccelerationAir(_controller->GetThrottleInput(speed));
  SetTurnRates({});
}

void Self::OnStopped() {
  const Quat finish = _track.Finish.Pose.Rotation;
  Vec3 ahead = finish.Forward().Flat();
  // A finish that faces almost straight up or down has no level forward, so its right side gives
  // the direction.
  if (ahead.SqrLength() < 0.01f) ahead = Vec3::Cross(finish.Right(), Vec3::Up());
  ahead = ahead.Normalized();
  _isDeparting = _control.FinishDepartureDistance > 0;
  _departurePosition = _body->Position() + ahead * std::max(_control.FinishDepartureDistance, 0.0f);
  // The centre lies to his right, so the straight ends on the circle and runs along it: with ahead
  // due north, 100 m north and then 55 m east.
  _orbitCenter = _departurePosition + Vec3::Cross(Vec3::Up(), ahead) * _control.FinishOrbitRadius;
}

void Self::OnMoved() {
  _isDeparting = false;
  // Puts him on the circle already, at its left edge and facing along it; the old centre may be
  // far away now.
  _orbitCenter =
      _body->Position() + _body->Rotation().Right().Flat().Normalized() * _control.FinishOrbitRadius;
  SetTurnRates({});
}

// Straight on for a while, then clockwise round the centre.
Vec3 Self::GetOrbitTarget() {
  const Vec3 position = _body->Position();
  if (_isDeparting) {
    // Undoes the cross product of OnStopped to get the level direction of departure back, so that
    // it needs no field.
    const Vec3 ahead = Vec3::Cross((_orbitCenter - _departurePosition).Normalized(), Vec3::Up());
    _isDeparting = Vec3::Dot(ahead, _departurePosition - position) > 0;
    if (_isDeparting) return _departurePosition + ahead * _navigation->LookAhead();
  }
  Vec3 outwards = (position - _orbitCenter).Flat().Normalized();
  // Right at the centre no side is outwards; his left makes the way round point along his nose.
  if (outwards == Vec3()) outwards = -_body->Rotation().Right();
  return _orbitCenter + outwards * _control.FinishOrbitRadius +
         Vec3::Cross(Vec3::Up(), outwards) * _navigation->LookAhead();
}

void Self::Fly(float deltaTime) {
  Vec3 aim = IsRacing() ? _navigation->GetTarget(_previousPosition) : GetOrbitTarget();
  float speed = IsRacing() ? GetTurnSpeed(_body->Rotation().Forward(), aim - _body->Position(),
                                          _navigation->DirectionAhead(_config.Route.TurnPreviewDistance))
                           : _control.FinishSpeed;
  aim = _avoidance->GetTarget(speed, aim, INFINITY, deltaTime);
  // TurnSpeed or FinishSpeed may be slower than this plane can fly, so the higher of the two
  // minimums is the floor.
  const float slowest = std::max(_control.MinimumSpeed, _controller->GetMinimumFlightSpeed());
  _targetSpeed = Approach(engine::Clamp(speed, slowest, _controller->GetMaximumSpeed()), deltaTime);
  ApplyControls(aim, deltaTime);
}

void Self::ApplyControls(Vec3 aim, float deltaTime) {
  const Quat rotation = _body->Rotation();
  Vec3 direction = (aim - _body->Position()).Normalized();
  if (direction == Vec3()) direction = rotation.Forward();
  const Vec3 heading = rotation.Forward().Flat();
  const float toTheRight =
      std::copysign(Vec3::Angle(heading, direction.Flat()), Vec3::Cross(heading, direction).y);
  // A turn to the right needs a negative roll: 30 degrees at a gain of 0.8 give -24.
  const float bank = engine::Clamp(-toTheRight * _control.BankGain, -_control.MaxBank, _control.MaxBank);
  // The error in the plane's own axes; the bank is applied last, about the new nose, so it does
  // not shift the aim.
  const Vec3 off =
      (rotation.Inverse() * Quat::LookRotation(direction) * Quat::AngleAxis(bank, Vec3::Forward())).Euler();

  // DeltaAngle takes the short way, so 350 counts as -10, which at a gain of 3 asks for -30
  // degrees a second.
  auto rate = [&](float degrees, float most) {
    return engine::Clamp(_control.RotationGain * engine::DeltaAngle(0, degrees), -most, most);
  };
  const Vec3 wanted(rate(off.x, _control.PitchSpeed), rate(off.y, _control.YawSpeed),
                    rate(off.z, _control.RollSpeed));
  SetTurnRates(Vec3::Lerp(_turnRates, wanted, Response(deltaTime, _control.SteeringResponseTime)));
  _input.SetAccelerationAir(_controller->GetThrottleInput(_targetSpeed));
}

// A plane's controls count in degrees for one physics step.
void Self::SetTurnRates(Vec3 rates) {
  // Kept in degrees a second, for the next Lerp; only the input gets the share of one step, 1.8
  // for 90 at steps of 0.02 s.
  _turnRates = rates;
  const Vec3 degrees = rates * engine::TheClock().FixedDeltaTime();
  _input.SetAcceleration(degrees.x);
  _input.SetSteeringAir(degrees.y);
  _input.SetSteering(-degrees.z);
}

}  // namespace minigames
