// One physics step of a car in traffic: look ahead, choose the speed, set the body.

#include "engine/physics/rigid_body.h"
#include "game/vehicles/physics/traffic/traffic_vehicle_motor.h"
#include "game/vehicles/physics/traffic_observation_provider.h"

namespace vehicles {

using engine::Clamp;
using engine::Quat;
using engine::Vec3;

namespace {

// Longer steps are dropped whole by FixedStep; shorter ones are cut into pieces of at most 0.05 s.
constexpr float kLongestStep = 1, kLongestSubStep = 0.05f;
// A car is distant from the first on, and near again within the second.
constexpr float kDistantFrom = 100, kNearWithin = 80;
constexpr float kShortestProbe = 8;
constexpr int kProbePieces = 3;  // straight sweeps along a route that may bend
constexpr float kSpeedGain = 4;  // m/s² for each m/s that it is off
constexpr float kAtTheEnd = 0.02f, kStanding = 0.05f;

// Gives rad/s in world axes. A quaternion and its negative are the same turn, so the sign of w is
// used to take the short way round. A quarter turn in 0.5 s has w and axis length both 0.707, so
// the angle is 2 * 45 degrees and the result 3.14 rad/s. The time must be above 0.
Vec3 AngularVelocityBetween(const Quat& from, const Quat& to, float seconds) {
  Quat turn = to * from.Inverse();
  Vec3 axis = Vec3(turn.x, turn.y, turn.z) * (turn.w < 0 ? -1.0f : 1.0f);
  return axis.Normalized() * (2 * std::atan2(axis.Length(), std::fabs(turn.w)) / seconds);
}

}  // namespace

void TrafficVehicleMotor::FixedStep(float deltaTime) {
  // Written as a negation so that NaN is refused too.
  if (!(deltaTime <= kLongestStep)) return;
  // 0.12 s becomes 0.05, 0.05 and 0.02. Step can clear _isReady, and then the rest of the time is
  // left to physics.
  for (float left = deltaTime; left > 0 && _isReady && _movement.Running; left -= kLongestSubStep) {
    Step(std::min(left, kLongestSubStep));
  }
}

// The order matters: looking comes before Drive, which uses what was seen, and the handover comes
// before Place, so a car that is given up has not been moved in that step.
void TrafficVehicleMotor::Step(float deltaTime) {
  UpdateCruise(deltaTime);
  _lookout.ObservationElapsed += deltaTime;
  if ((_lookout.ObstacleTimer -= deltaTime) <= 0) {
    _lookout.ObstacleTimer = _settings.ObstacleInterval;
    _lookout.ClearDistance = ProbeObstacles();
  }
  TrafficObservationProvider* provider = _parts.observationProvider;
  // Without a driver or a provider the distance is 0, which is never distant. UpdateObservation
  // relies on this when it uses the provider unchecked. Between 80 and 100 m the car stays what it
  // was, so it does not flicker at one border.
  const float viewer = _ambient.Enabled && provider ? provider->DistanceSquared(_motion.Position) : 0;
  const float border = _lookout.Distant ? kNearWithin : kDistantFrom;
  _lookout.Distant = viewer > border * border;
  UpdateObservation(deltaTime);
  if (MustHandOver()) {
    // Only readiness is dropped; route, distance and speed remain for the way back.
    _isReady = false;
    return;
  }

  const float step = Drive(deltaTime);
  Place(step, deltaTime, _lookout.Distant && _settings.Observation.SuspendDistantPresentation ? viewer : 0);
  // Between two probes the last result is counted down by the metres driven: 20 m becomes 19.72
  // after a step of 0.28.
  _lookout.ClearDistance = std::max(_lookout.ClearDistance - step, 0.0f);
  _lookout.ObservedDistance = std::max(_lookout.ObservedDistance - step, 0.0f);
  // Both the planned speed and that of the body just placed must have died down, so a car still
  // sliding into line has not arrived. A looped route has no end to arrive at.
  if (!_route->Looped() && _route->Length() - _movement.Distance < kAtTheEnd && _movement.Speed < kStanding &&
      _motion.Speed() < kStanding) {
    _movement.Arrived = true;
  }
}

// With a driver a clear distance that is too short is enough: a gap of 3.5 m, 10 m/s and a lead
// time of 0.4 s hand over at 7.5 m. Without one the motor brakes for it in Drive, and only the
// observer can demand physics.
bool TrafficVehicleMotor::MustHandOver() const {
  if (_observation.RequiresPhysics) return true;
  float needed = _settings.SafetyGap + _movement.Speed * _settings.Observation.PhysicsLeadTime;
  return _ambient.Enabled && (_observation.Saturated || _lookout.ClearDistance <= needed);
}

// Metres of the route ahead that are free of what stands still.
float TrafficVehicleMotor::ProbeObstacles() const {
  const float speed = _movement.Speed, here = _movement.Distance;
  // Braking from v takes v² / 2a: 10 m/s at 2.5 m/s² needs 20 m, to which the gap and the headway
  // are added.
  float braking = speed * speed / (2 * _settings.PlannedBraking());
  float reach = std::max(_settings.SafetyGap + braking + _settings.Headway(speed), kShortestProbe);
  if (!_route->Looped()) reach = std::min(reach, _route->Length() - here);
  const float piece = reach / kProbePieces;
  // At the end of an open route the pieces shrink to nothing; then no sweep is made and the way
  // counts as free.
  for (int i = 0; i < kProbePieces && piece > 0.001f; ++i) {
    Vec3 from = _route->PositionAt(here + piece * float(i));
    Vec3 way = _route->PositionAt(here + piece * float(i + 1)) - from;
    float length = way.Length();
    if (length < 0.001f) continue;
    float clear = _parts.road.GetClearDistance(from + Vec3::Up() * _entry.HeightOffset,
                                               Quat::LookRotation(way), length);
    // Whole pieces before this one count as free: with a reach of 24 m, a second sweep that stops
    // after 3 m gives 8 + 3 = 11.
    if (clear < length) return piece * float(i) + clear;
  }
  return kUnlimited;
}

void TrafficVehicleMotor::UpdateObservation(float deltaTime) {
  const TrafficObservationSettings& look = _settings.Observation;
  const bool relaxed =
      _lookout.Distant && !_parts.observationProvider->HasApproachingVehicle(_motion, look.Range);
  // True only in the step in which the reduced scan ends. It forces a look at once, since the
  // timer may still hold the long interval.
  const bool alerted = std::exchange(_lookout.ReducedScan, relaxed) && !relaxed;
  if ((_lookout.ScanTimer -= deltaTime) > 0 && !alerted) return;

  float interval = _settings.ObstacleInterval, range = look.Range;
  if (relaxed) {
    // The longer interval stays 0.05 s below the lead time, unless the normal interval is longer:
    // a lead of 0.5 s cuts 1 s to 0.45.
    interval = std::max(interval, std::min(look.DistantInterval, look.PhysicsLeadTime - 0.05f));
    // What the car and one coming at top speed can cover between them before the next look; a
    // shorter range could miss it.
    float closing = (_movement.Speed + kMostTrafficSpeed) * (interval + deltaTime);
    range = std::min(range, std::max(look.DistantRange, _settings.SafetyGap + _size.Wheelbase() + closing));
  }
  _observation = {};
  if (_parts.observer) {
    const bool contactsOnly = _ambient.Enabled && !look.Yields;
    _observation = _parts.observer->Observe(*_route, _movement.Distance, _motion, _movement.CruiseSpeed,
                                            _lookout.ObservationElapsed, contactsOnly ? range : 0);
  }
  // Cleared only now, because the observer was given the time since its last look.
  _lookout.ObservationElapsed = 0;
  _lookout.ScanTimer = interval;
  _lookout.ObservedDistance = _observation.ClearDistance;
  if (std::exchange(_lookout.AlignScan, false) || alerted) {
    // So that the cars look in different steps.
    int steps = std::max(int(std::ceil(interval / deltaTime)), 1);
    // With an interval of 0.11 s and steps of 0.02 s there are 6 steps to choose from; slot 7
    // looks again after 2 of them, 0.04 s. Later scans keep the full interval.
    _lookout.ScanTimer = float(_scanSlot % steps + 1) * deltaTime;
  }
}

// Changes speed and acceleration; returns the metres that the car goes in this step.
float TrafficVehicleMotor::Drive(float deltaTime) {
  Movement& move = _movement;
  const float limit = SpeedLimit(move.Distance);
  float target =
      move.Arrived ? 0 : std::min(limit, _ambient.Enabled ? _ambient.DesiredSpeed : move.CruiseSpeed);
  float gap = kUnlimited;
  target = std::min(target, _observation.SpeedLimit);
  if (!_ambient.Enabled) {
    float free = std::max(_lookout.ClearDistance - _settings.SafetyGap, 0.0f) - _settings.Headway(move.Speed);
    // The speed from which planned braking still stops within the free metres: 20 m at 2.5 m/s²
    // allow 10 m/s.
    float stoppable = std::sqrt(2 * _settings.PlannedBraking() * std::max(free, 0.0f));
    target = std::min(target, stoppable);
    // A hard bound on the travel of this step, for when the limits on braking and jerk keep the
    // car from slowing as fast as the target falls. With a driver it stays unlimited, as
    // MustHandOver acts instead.
    gap = std::max(std::min(_lookout.ClearDistance, _lookout.ObservedDistance) - _settings.SafetyGap, 0.0f);
  }

  float wanted = kSpeedGain * (target - move.Speed);
  if (target >= limit) {  // it follows the route's own plan, so it knows how hard that brakes here
    int i = _route->FindIndex(move.Distance);
    float from = _speedLimits[size_t(i)], to = _speedLimits[size_t(i) + 1];
    float way = std::max((*_route)[i + 1].Distance - (*_route)[i].Distance, 0.0001f);
    // Adds the braking built into the plan, so that the car does not lag behind a falling limit.
    // From 10 to 8 m/s over 6 m is (64 - 100) / 12 = -3 m/s². Rising limits add nothing.
    wanted += std::min((to * to - from * from) / (2 * way), 0.0f) * move.Speed / std::max(target, 0.1f);
  }
  wanted = Clamp(wanted, -_settings.Braking, _settings.Acceleration);
  // Acceleration itself moves gradually: a jerk of 10 changes it by at most 0.2 m/s² in 0.02 s.
  move.Acceleration = engine::MoveTowards(move.Acceleration, wanted, _settings.Jerk * deltaTime);

  // The old speed is kept so that the travel uses the mean of both. The floor at 0 keeps a braking
  // car from rolling back.
  const float before = std::exchange(move.Speed, std::max(move.Speed + move.Acceleration * deltaTime, 0.0f));
  const float travel = (before + move.Speed) / 2 * deltaTime;
  const float remaining = _route->Looped() ? kUnlimited : _route->Length() - move.Distance;
  // Acceleration is cleared with the speed, or the next start would begin with what was left of
  // the braking.
  if (remaining < kAtTheEnd || travel >= gap || travel >= remaining) move.Speed = move.Acceleration = 0;
  return remaining < kAtTheEnd ? remaining : std::min({travel, gap, remaining});
}

void TrafficVehicleMotor::Place(float step, float deltaTime, float viewerDistanceSquared) {
  Movement& move = _movement;
  const TrafficRouteSample sample = _route->Evaluate(move.Distance + step);
  move.Distance = sample.Distance;
  // Counts the metres since the car joined, apart from the distance on the route; the fading of
  // the entry offset depends on it.
  _entry.Progress += step;

  // The body dives, squats and leans.
  const float follow = 1 - std::exp(-_settings.BodyResponse * deltaTime);
  float dive = Clamp(-move.Acceleration / _settings.Acceleration, -1.0f, 1.0f);
  // Lateral acceleration is v² times curvature: 10 m/s at 0.02 per metre is 2 m/s², half the full
  // lean if the setting is 4.
  float lean = Clamp(move.Speed * move.Speed * sample.Curvature / _settings.LateralAcceleration, -1.0f, 1.0f);
  // The exponential share makes the easing independent of the step length: two half steps leave as
  // much undone as one whole step.
  move.Pitch = engine::Lerp(move.Pitch, _settings.MaximumBodyPitch * dive, follow);
  move.Roll = engine::Lerp(move.Roll, _settings.MaximumBodyRoll * lean, follow);
  // Pitch and roll fade in as the entry offset fades out, so the first pose is the one the car
  // came with.
  const float sway = 1 - _entry.Blend();

  engine::Pose pose = _entry.PoseAt(sample);
  pose.rotation = pose.rotation * Quat::FromEuler(sway * move.Pitch, 0, sway * move.Roll);
  _body.MoveTo(pose.position, pose.rotation);
  _parts.presentation.Step(Quat::LookRotation(sample.Forward), pose.rotation, sample.Curvature, step,
                           deltaTime, viewerDistanceSquared);
  // The right side is worked out before the assignment, so _motion still holds the last pose
  // there. The velocity is therefore what the body really did, sideways fade included: 0.28 m in
  // 0.02 s is 14 m/s.
  _motion = {VehicleGroundContact::Grounded, pose.position, pose.rotation,
             (pose.position - _motion.Position) / deltaTime,
             AngularVelocityBetween(_motion.Rotation, pose.rotation, deltaTime)};
}

}  // namespace vehicles
