/*
 * Carries what flying a helicopter and flying a plane have in common: taking and leaving the
 * vehicle, the state of the race and the frame's order of work. Binding builds the navigation and
 * the avoidance for the vehicle's body, and after that UpdateFrame checks the gates and hands the
 * flying to Fly. The body reference decides whether there is a vehicle, and the methods that need
 * one ask it first.
 */
#include "game/minigames/races/ai/race_air_driver_brain.h"

#include "engine/physics/rigid_body.h"
#include "game/minigames/races/ai/race_helicopter_driver_brain.h"
#include "game/minigames/races/ai/race_plane_driver_brain.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace minigames {

using engine::Vec3;
using Self = RaceAirDriverBrain;

std::unique_ptr<IRaceAirDriver> Self::Create(const RaceAirTrackData& track,
                                             const RacesAirDriverConfig& config, int seed,
                                             float gateRadiusMargin) {
  if (auto* plane = dynamic_cast<const RacesPlaneDriverConfig*>(&config))
    return std::make_unique<RacePlaneDriverBrain>(track, *plane, seed, gateRadiusMargin);
  // A config of neither kind makes this cast throw std::bad_cast.
  return std::make_unique<RaceHelicopterDriverBrain>(
      track, dynamic_cast<const RacesHelicopterDriverConfig&>(config), seed, gateRadiusMargin);
}

// The exponential makes the result independent of the frame rate: two steps of 0.1 s leave the
// same rest as one of 0.2 s. A step as long as the response time covers about 63 percent.
float Self::Response(float deltaTime, float responseTime) {
  return responseTime > 0 ? engine::Clamp01(1 - std::exp(-deltaTime / responseTime)) : 1;
}

bool Self::EnterVehicle(vehicles::IEnterableVehicle* enterable) {
  vehicles::IVehicle* vehicle = enterable ? enterable->GetVehicle() : nullptr;
  // Enter comes last because it takes the seat; all that could refuse the vehicle is asked before.
  if (HasVehicle() || !vehicle || !CanFly(*vehicle) || !enterable->Enter(this)) return false;
  _enterable = enterable;
  return BindVehicle(vehicle);
}

bool Self::BindVehicle(vehicles::IVehicle* vehicle) {
  if (!vehicle || !CanFly(*vehicle)) return false;
  _body = vehicle->GetRigidBody();
  _navigation.emplace(_track, _config, *_body, _progress, _seed);
  // The corridor binds the avoidance only during a race. The flag and the navigation are read at
  // each call, not when this is bound.
  _avoidance.emplace(*_body, _config.Avoidance,
                     [this](Vec3 point) { return _isRacing ? _navigation->ConstrainTarget(point) : point; });
  _isRacing = false;
  OnBound(*vehicle);
  // This needs both helpers, and it calls OnMoved, so it has to follow OnBound.
  ResetAfterRecovery();
  return true;
}

// A vehicle that was bound without its seat has no enterable, so the clearing up is called
// directly.
void Self::ExitVehicle() { _enterable ? _enterable->Exit() : OnExitVehicle(); }

void Self::OnExitVehicle() {
  _isRacing = false;
  // The subclass is told while the body is still set. Navigation and avoidance stay behind with
  // references to it, so HasVehicle must be asked before they are used.
  OnUnbound();
  _body.Clear();
  _enterable.Clear();
  _input.SetSteering(0);
  _input.SetAcceleration(0);
  _input.SetSteeringAir(0);
  _input.SetAccelerationAir(0);
}

bool Self::StartRace() {
  if (!HasVehicle() || _progress.IsFinished() || _track.Spline().Length() <= 0) return false;
  // Otherwise the first frame would test the gates along the way flown before the start.
  _previousPosition = _body->Position();
  return _isRacing = true;
}

void Self::StopRace() {
  _isRacing = false;
  if (HasVehicle()) OnStopped();
}

void Self::ResetAfterRecovery() {
  if (!HasVehicle()) return;
  _avoidance->Reset();
  _navigation->Reset();
  _targetSpeed = _body->Velocity().Length();
  _previousPosition = _body->Position();
  OnMoved();
}

void Self::UpdateFrame(float deltaTime) {
  if (deltaTime <= 0 || !HasVehicle()) return;
  // Gates are tested along the way since the last frame. At the finish the race stops before Fly,
  // which still finds last frame's position in _previousPosition.
  if (_isRacing && _progress.TryPass(_previousPosition, _body->Position()) && _progress.IsFinished())
    StopRace();
  Fly(deltaTime);
  _previousPosition = _body->Position();
}

float Self::GetTurnSpeed(Vec3 forward, Vec3 toAim, Vec3 later) const {
  const auto& route = _config.Route;
  // The sharper of the two angles counts, so he slows down for a bend that is still to come.
  const float angle = std::max(Vec3::Angle(forward, toAim), Vec3::Angle(forward, later));
  return engine::Lerp(route.CruiseSpeed, route.TurnSpeed,
                      engine::InverseLerp(route.SlowTurnAngle, route.SharpTurnAngle, angle));
}

float Self::Approach(float speed, float deltaTime) const {
  // Works from the set point, not from the measured speed: from 40 towards 60 m/s at 10 m/s² a
  // step of 0.1 s gives 41. The caller has to store the result.
  const float rate = speed > _targetSpeed ? _config.Route.Acceleration : _config.Route.Deceleration;
  return engine::MoveTowards(_targetSpeed, speed, rate * deltaTime);
}

}  // namespace minigames
