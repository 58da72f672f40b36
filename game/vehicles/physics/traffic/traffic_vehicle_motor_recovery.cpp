// The motor's work while physics has the car, and the way back onto the route.

#include "engine/physics/rigid_body.h"
#include "game/vehicles/physics/traffic/traffic_vehicle_motor.h"

namespace vehicles {

using engine::Quat;
using engine::Vec3;

namespace {

// Speed alone would give a standing car a reach of 0 m, so this much is tried at any speed.
constexpr float kShortestCheck = 8;  // m of the route that must be free
constexpr float kNearestTarget = 8, kFarthestTarget = 20;
constexpr float kLeastTimeToCollision = 1;

}  // namespace

// Called while physics moves the body. The obstacle probe runs at intervals and its result stays
// in Blocked between probes; RequiresObstacleDriving reads that, so one probe decides both the top
// speed and whether a forward speed is named below.
void TrafficVehicleMotor::StepRecovery(const TrafficControls& controls, float deltaTime) {
  if ((_ambient.Timer -= deltaTime) <= 0 && _ambient.Enabled) {
    _ambient.Timer = _settings.ObstacleInterval;
    _ambient.Blocked =
        _parts.road.GetClearDistance(_body.Position(), _body.Rotation(), _ambient.Range) < _ambient.Range;
  }
  // One that has never been in traffic only creeps to its route.
  const float maximumSpeed = _ambient.HasDriven || RequiresObstacleDriving() ? _ambient.MaximumSpeed : 0;
  // Stays at -1 while the car only creeps or works its way round an obstacle: neither the driver's
  // speed nor the route's limit is passed on then.
  float forwardTarget = -1;
  if (maximumSpeed > 0 && !RequiresObstacleDriving()) {
    forwardTarget = _ambient.DesiredSpeed;
    // The limits are empty after TryGetRecoveryTarget has taken over a new route, and there is
    // nothing to look up until they are planned.
    if (!_speedLimits.empty()) forwardTarget = std::min(forwardTarget, SpeedLimit(_movement.Distance));
  }
  _recoveryDrive.Step(controls, deltaTime, maximumSpeed, forwardTarget);
}

void TrafficVehicleMotor::StopRecovery() {
  // With the timer at 0 the next StepRecovery probes in its first step instead of trusting an old
  // Blocked.
  _ambient.Timer = 0;
  _recoveryDrive.Stop();
}

bool TrafficVehicleMotor::TryGetRecoveryTarget(Vec3 position, const TrafficPath& path, bool looped,
                                               Vec3& target) {
  target = {};
  if (_movement.Running || !position.IsFinite()) return false;
  const RoutePointer route = GetRouteCandidate(path, looped, true);
  // A rejected position on the candidate means that the search over the whole route has already
  // failed, so it is not repeated here.
  if (!route || _candidate.RejectedPosition) return false;

  float distance = _movement.Distance;
  if (route != _route) {
    if (!route->TryProjectWindow(position, 0, route->Length(), RecoveryProjectionDistance, distance)) {
      _candidate.RejectedPosition = position;
      return false;
    }
    // The local pointer keeps the route alive while the candidate that held it is emptied.
    _candidate = {};
    _route = route;
    _source = path;
    _speedLimits.clear();  // until TrySetRoute has planned them
    _movement.Distance = distance;
  }
  // Searching only from 2 m behind to 60 m ahead of the last distance (48 to 110 m when it was 50)
  // keeps the car from being matched to another stretch that happens to pass close by. On failure
  // the last distance stays.
  if (!route->TryProjectWindow(position, distance - 2, distance + 60, RecoveryProjectionDistance, distance)) {
    return false;
  }
  _movement.Distance = distance;

  float aside = (position - route->PositionAt(distance)).Flat().Length();
  // Looks ahead by twice the sideways offset or one second of travel, whichever is more: 6 m aside
  // at 5 m/s gives 12 m, 1 m aside at 5 m/s is raised to 8, and 15 m aside is cut to 20.
  float ahead =
      engine::Clamp(std::max(2 * aside, _body.Velocity().Length()), kNearestTarget, kFarthestTarget);
  target = route->PositionAt(distance + ahead);
  // Straight behind it there would be no side to turn to.
  Vec3 seen = _body.Rotation().Inverse() * (target - _body.Position());
  // The shift goes to the car's right, so a target within half a wheelbase of its axis ends up
  // between half and one and a half wheelbases to that side.
  if (seen.z < 0 && std::fabs(seen.x) < _size.Wheelbase() / 2)
    target += _body.Rotation().Right() * _size.Wheelbase();
  return true;
}

// Only asks: the motor's own state stays as it is until PrepareRecovery commits the entry. The
// cheap refusals come first and the sweeps last. The entry counts only when this returns true,
// since a later check can fail after it has been written.
bool TrafficVehicleMotor::TryPrepareRecovery(const TrafficPath& path, const VehicleMotionState& motion,
                                             float& entry) {
  entry = 0;
  const TrafficRecoverySettings& rules = _settings.Recovery;
  if (!_settings.IsValid() || _movement.Running || _isReady || RequiresObstacleDriving() || !_route ||
      _speedLimits.empty() || path != _source || !_parts.recoveryProbe) {
    return false;
  }
  if (!rules.TryProject(*_route, _movement.Distance, motion, entry,
                        _ambient.Enabled ? _ambient.MaximumSpeed : 0)) {
    return false;
  }

  const TrafficRouteSample sample = _route->Evaluate(entry);
  TrafficGroundPose below, onRoute;
  // Two grounds are compared with the car: the one below it and the one on the route. A car in the
  // air fails the first, and one beside a road that lies much higher or lower fails the second.
  if (!_parts.road.TryGetGround(motion.Position - Vec3::Up() * _size.RideHeight, motion.Rotation, below) ||
      !StandsOn(below, motion, rules.MaximumHeight, rules.MaximumTilt) || !TryGetGround(sample, onRoute) ||
      !StandsOn(onRoute, motion, rules.MaximumHeight, rules.MaximumTilt)) {
    return false;
  }
  // Only the speed along the route counts, with 0.1 m/s to spare: at a limit of 5 a car doing 5.05
  // passes and one doing 5.2 does not.
  if (Vec3::Dot(motion.Velocity, sample.Forward) > SpeedLimit(entry) + 0.1f ||
      !IsWayBackFree(entry, motion)) {
    return false;
  }
  if (!_parts.observer) return true;
  TrafficObservation seen =
      _parts.observer->Observe(*_route, entry, motion, _movement.CruiseSpeed, rules.CheckInterval, 0);
  return !seen.RequiresPhysics && !seen.Saturated && seen.TimeToCollision > kLeastTimeToCollision;
}

// Tries, metre by metre, the poses that the motor would give the car next.
bool TrafficVehicleMotor::IsWayBackFree(float entry, const VehicleMotionState& motion) const {
  // At 10 m/s and a check interval of 0.5 s this is 15 m. An open route cuts it off at its end.
  float reach = std::max(motion.Speed() * (_settings.Recovery.CheckInterval + 1), kShortestCheck);
  if (!_route->Looped()) reach = std::min(reach, _route->Length() - entry);
  const float needed = reach + _settings.SafetyGap;
  if (_parts.road.GetClearDistance(motion.Position, motion.Rotation, needed) < needed - 0.01f) return false;

  const Entry offsets = Entry::Of(motion, _route->Evaluate(entry));
  // Rounding up keeps the poses at most 1 m apart: 8.5 m gives 9 pieces and 10 poses. The minimum
  // of 1 avoids dividing by zero at the very end of a route.
  const int count = std::max(int(std::ceil(reach)), 1);
  for (int i = 0; i <= count; ++i) {
    float ahead = reach * float(i) / float(count);
    TrafficRouteSample sample = _route->Evaluate(entry + ahead);
    // The offset from the route fades with the metres ahead, as it will when the motor drives, so
    // the poses tried curve back to the route with the car.
    engine::Pose pose = offsets.PoseAt(sample, ahead);
    TrafficGroundPose ground;
    if (!TryGetGround(sample, ground) ||
        std::fabs(pose.position.y - ground.RestHeight(_size.RideHeight)) > _settings.Recovery.MaximumHeight ||
        !_parts.recoveryProbe->IsClear(pose.position, pose.rotation)) {
      return false;
    }
  }
  return true;
}

// Expects an entry that TryPrepareRecovery has just accepted for the same motion, and a route.
// Without ground it returns before anything has changed.
bool TrafficVehicleMotor::PrepareRecovery(float entry, const VehicleMotionState& motion) {
  const TrafficRouteSample sample = _route->Evaluate(entry);
  TrafficGroundPose ground;
  if (!_parts.road.TryGetGround(sample.Position, Quat::LookRotation(sample.Forward), ground)) return false;
  _movement.Distance = entry;
  // Storing how the car stands now makes the first pose of the motor equal the present one, so the
  // body does not jump.
  _entry = Entry::Of(motion, sample);
  BecomeReady(motion);
  return true;
}

}  // namespace vehicles
