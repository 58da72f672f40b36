// Taking a route, and the motor's life.

#include "game/vehicles/physics/traffic/traffic_vehicle_motor.h"

#include "engine/math/measures.h"
#include "game/vehicles/physics/traffic/traffic_vehicle_observer.h"
#include "game/vehicles/physics/traffic_observation_provider.h"

namespace vehicles {

using engine::kDegToRad;
using engine::Quat;
using engine::Vec3;
using Settings = TrafficVehicleSettings;

namespace {

// After this many metres nothing is left of the sideways offset and the turn that a car had when
// it entered.
constexpr float kEntryBlendLength = 8;
// What a car may bring along when it enters a route.
constexpr float kMostRollingBack = 0.5f, kMostExcessSpeed = 1;
constexpr float kMostEntryHeight = 0.5f, kMostEntryTilt = 20;

// The square of the speed changes evenly: the car brakes evenly between two samples.
float LimitAt(const TrafficRoute& route, const std::vector<float>& limits, float distance) {
  // Halfway between limits of 4 and 0 m/s this gives sqrt(8), about 2.8 m/s, instead of 2.
  auto [i, t] = route.Locate(distance);
  float from = limits[size_t(i)], to = limits[size_t(i) + 1];
  return std::sqrt(engine::Lerp(from * from, to * to, t));
}

// No sample may be faster than braking for the next one allows.
void BrakeInTime(const TrafficRoute& route, float braking, std::vector<float>& limits) {
  // Backwards, as each limit builds on the next one once that is final. Braking at 3 m/s² with
  // samples 0.5 m apart, an end at 0 allows 1.7 m/s one sample earlier and 2.4 m/s two earlier.
  for (int i = route.Count() - 2; i >= 0; --i) {
    float next = limits[size_t(i) + 1], way = route[i + 1].Distance - route[i].Distance;
    limits[size_t(i)] = std::min(limits[size_t(i)], std::sqrt(next * next + 2 * braking * way));
  }
}

float CurvatureLimit(const Settings& settings, const TrafficVehicleSize& size) {
  // The car's own steering angle counts when it has one. At 35 degrees and a 2.8 m wheelbase the
  // limit is 0.25 per metre, or 0.275 with the tenth of leeway.
  float steer = size.MaximumSteerAngle > 0 ? size.MaximumSteerAngle : settings.MaximumSteerAngle;
  return std::tan(steer * kDegToRad) / size.Wheelbase() * 1.1f;
}

}  // namespace

TrafficVehicleMotor::Entry TrafficVehicleMotor::Entry::Of(const VehicleMotionState& motion,
                                                          const TrafficRouteSample& sample) {
  // Height is kept apart from the sideways offset because PoseAt fades only the latter. The
  // rotation is relative to the route's heading, so it turns along with the route.
  Vec3 offset = motion.Position - sample.Position;
  return {offset.y, offset.Flat(), Quat::LookRotation(sample.Forward).Inverse() * motion.Rotation, 0};
}

float TrafficVehicleMotor::Entry::Blend(float ahead) const {
  // Runs from 1 at the entry to 0 after 8 m; at 4 m half is left. `ahead` looks further on without
  // moving the car.
  float left = engine::Clamp01(1 - (Progress + ahead) / kEntryBlendLength);
  return engine::SmoothStep(left);
}

engine::Pose TrafficVehicleMotor::Entry::PoseAt(const TrafficRouteSample& sample, float ahead) const {
  float blend = Blend(ahead);
  return {sample.Position + Vec3::Up() * HeightOffset + Offset * blend,
          Quat::LookRotation(sample.Forward) * Quat::Slerp(Quat(), Rotation, blend)};
}

TrafficVehicleMotor::TrafficVehicleMotor(engine::RigidBody& body, const Settings& settings,
                                         const TrafficVehicleSize& size, const Parts& parts)
    : _body(body),
      _settings(settings),
      _size(size),
      _parts(parts),
      _recoveryDrive(body, settings, parts.road, parts.presentation, size),
      _maximumCurvature(CurvatureLimit(settings, size)),
      _scanSlot(parts.observationProvider ? parts.observationProvider->AllocateSlot() : 0) {}

// --- routes ---

TrafficVehicleMotor::RoutePointer TrafficVehicleMotor::GetRouteCandidate(const TrafficPath& path, bool looped,
                                                                         bool reuseCurrent) {
  if (!path) return nullptr;
  // A recovering car keeps the very route it had, so TryFindEntry can tell it by its address and
  // search near the old distance.
  if (reuseCurrent && _route && _route->Looped() == looped && path == _source) {
    _candidate = {};
    return _route;
  }
  // A failed build is remembered as well, so a path that cannot be driven is not built again while
  // it stays the candidate.
  if (path != _candidate.Path || looped != _candidate.Looped) {
    _candidate = {path,
                  looped,
                  TrafficRoute::TryCreate(*path, looped, _settings, _maximumCurvature, _size.Wheelbase()),
                  {}};
  }
  return _candidate.Route;
}

// The checks all come before the first change to the movement, so a refused route leaves the
// current one and its speeds in use.
bool TrafficVehicleMotor::TrySetRoute(const TrafficPath& points, bool looped, float cruiseSpeed,
                                      const VehicleMotionState& motion, bool recovering) {
  if (!_settings.IsValid() || !Settings::Positive(cruiseSpeed) || cruiseSpeed > kMostTrafficSpeed ||
      !Settings::Positive(_size.Wheelbase()) || !Settings::Positive(_size.RideHeight) ||
      !Settings::Finite(motion)) {
    return false;
  }
  const RoutePointer route = GetRouteCandidate(points, looped, recovering);
  float distance = 0;
  if (!route || !TryFindEntry(*route, motion.Position, recovering, distance)) return false;

  const TrafficRouteSample entry = route->Evaluate(distance);
  const Vec3 along = entry.Forward.Flat().Normalized();
  if (Vec3::Angle(motion.Rotation.Forward().Flat(), along) > _settings.EntryAngle) return false;
  if (Vec3::Dot(motion.Velocity, along) < -kMostRollingBack) return false;
  // A running car changes routes on the move; only a fresh start has to show that it stands on the
  // ground.
  const bool fresh = !_movement.Running || !_route;
  TrafficGroundPose ground;
  if (fresh && !(TryGetGround(entry, ground) && StandsOn(ground, motion, kMostEntryHeight, kMostEntryTilt))) {
    return false;
  }
  std::vector<float> limits = PlanSpeeds(*route, cruiseSpeed);
  if (limits.empty()) return false;
  if (Vec3::Dot(motion.Velocity, entry.Forward) > LimitAt(*route, limits, distance) + kMostExcessSpeed)
    return false;

  bool seamless = false;
  // Must run while `_route` is still the old one. A match within 1 cm and about a quarter of a
  // degree keeps the blend under way; otherwise a new one starts from the car's actual pose.
  if (!fresh) {
    TrafficRouteSample old = _route->Evaluate(_movement.Distance);
    seamless = Vec3::Distance(old.Position, entry.Position) < 0.01f &&
               Vec3::Dot(old.Forward, entry.Forward) > 0.99999f;
  }
  _route = route;
  _source = points;
  _speedLimits = std::move(limits);
  _candidate = {};
  _movement.Distance = distance;
  // A car under way keeps a lower cruising speed: 12 m/s stays 12 under a new maximum of 15, but
  // drops to 10 under one of 10.
  _movement.CruiseSpeed = fresh ? cruiseSpeed : std::min(_movement.CruiseSpeed, cruiseSpeed);
  _movement.MaximumCruiseSpeed = cruiseSpeed;
  _movement.Arrived = false;
  if (fresh) _cruising.reset();
  if (!seamless) _entry = Entry::Of(motion, entry);
  BecomeReady(motion);
  return true;
}

bool TrafficVehicleMotor::TryFindEntry(const TrafficRoute& route, Vec3 position, bool recovering,
                                       float& distance) {
  const float reach = _settings.EntryDistance;
  std::optional<Vec3>& rejected = _candidate.RejectedPosition;
  const bool wasRejected = recovering && rejected;
  // The same place would fail again, so the search is skipped until the car has moved.
  if (wasRejected && reach <= RecoveryProjectionDistance && (position - *rejected).SqrLength() < 1e-10f)
    return false;

  bool found = false;
  // A car under way, or one rejected before, may join anywhere. One returning to its own route
  // searches from 2 m behind to 60 m ahead of its old distance, so it does not jump to a far part
  // that passes close by. Others must start near the beginning.
  if (wasRejected || (_movement.Running && _route)) {
    found = route.TryProjectWindow(position, 0, route.Length(), reach, distance);
  } else if (recovering && &route == _route.get()) {
    found =
        route.TryProjectWindow(position, _movement.Distance - 2, _movement.Distance + 60, reach, distance);
  } else {
    found = route.TryProjectEntry(position, reach, distance);
  }
  if (!found && wasRejected) rejected = position;
  return found;
}

bool TrafficVehicleMotor::TryGetGround(const TrafficRouteSample& sample, TrafficGroundPose& ground) const {
  return _parts.road.TryGetGround(sample.Position, Quat::LookRotation(sample.Forward.Flat()), ground);
}

bool TrafficVehicleMotor::StandsOn(const TrafficGroundPose& ground, const VehicleMotionState& motion,
                                   float mostHeight, float mostTilt) const {
  return std::fabs(ground.RestHeight(_size.RideHeight) - motion.Position.y) <= mostHeight &&
         Vec3::Angle(motion.Rotation.Up(), ground.Normal) <= mostTilt;
}

// Empty when the route bends more tightly than the car can steer.
std::vector<float> TrafficVehicleMotor::PlanSpeeds(const TrafficRoute& route, float cruiseSpeed) const {
  std::vector<float> limits;
  limits.reserve(size_t(route.Count()));
  float previousTurn = 0;  // radians a metre
  for (int i = 0; i < route.Count(); ++i) {
    float curvature = std::fabs(route[i].Curvature), limit = kUnlimited;
    if (curvature > _maximumCurvature) return {};
    if (_ambient.Enabled) {
      float turn = previousTurn;
      if (i + 1 < route.Count()) {
        // From the chord: the arc cosine of two nearly equal headings is mostly rounding.
        float angle =
            2 * std::asin(std::min(Vec3::Distance(route[i].Forward, route[i + 1].Forward) / 2, 1.0f));
        turn = angle / std::max(route[i + 1].Distance - route[i].Distance, 0.0001f);
      }
      // A sample takes the sharper of the turns before and after it; the last one has just the
      // turn before. At 30 degrees/s and 0.1 rad/m that allows about 5.2 m/s.
      float sharper = std::max(std::exchange(previousTurn, turn), turn);
      if (sharper >= 0.0001f) limit = _settings.MaximumTurnRate * kDegToRad / sharper;
    } else if (curvature >= 0.0001f) {
      // Speed squared times curvature is the lateral acceleration: 4 m/s² on a radius of 25 m
      // gives 10 m/s.
      limit = std::sqrt(_settings.LateralAcceleration / curvature);
    }
    limits.push_back(std::min(cruiseSpeed, limit));
  }

  if (!route.Looped()) {
    limits.back() = 0;
    BrakeInTime(route, _settings.PlannedBraking(), limits);
    return limits;
  }
  // The first and last sample of a loop are the same place and must share a limit. Braking can
  // lower the start, which lowers the end again, so the round is repeated.
  for (int pass = 0; pass < 3; ++pass) {
    limits.back() = std::min(limits.front(), limits.back());
    BrakeInTime(route, _settings.PlannedBraking(), limits);
    limits.front() = limits.back() = std::min(limits.front(), limits.back());
  }
  return limits;
}

float TrafficVehicleMotor::SpeedLimit(float distance) const {
  return LimitAt(*_route, _speedLimits, distance);
}

void TrafficVehicleMotor::BecomeReady(const VehicleMotionState& motion) {
  // What was seen on the old route is dropped; `Distant` and `ReducedScan` stay. The car is not
  // running until Activate.
  _lookout = {.Distant = _lookout.Distant, .ReducedScan = _lookout.ReducedScan, .AlignScan = true};
  if (_parts.observer) _parts.observer->Reset();
  _observation = {};
  _isReady = true;
  _motion = motion;
}

// The sideways path is a smooth step, whose sharpest bend is 6 * aside / (length * length). Solved
// for the length, 2 m aside at a limit of 0.275 per metre takes about 8.2 m.
float TrafficVehicleMotor::ShortestSwing(float aside) const {
  constexpr float kBend = 6, kEase = 0.65f;  // of a smooth step; of what it can steer
  return std::sqrt(kBend * std::fabs(aside) / (kEase * _maximumCurvature));
}

// --- speed ---

bool TrafficVehicleMotor::SetCruiseRange(float minimum, float maximum, float minimumDuration,
                                         float maximumDuration, uint32_t seed) {
  if (!_isReady || !Settings::Positive(minimum) || !(maximum >= minimum) ||
      maximum > _movement.MaximumCruiseSpeed || !Settings::Positive(minimumDuration) ||
      !Settings::Finite(maximumDuration) || maximumDuration < minimumDuration) {
    return false;
  }
  const Cruising::Range range{minimum, maximum, minimumDuration, maximumDuration};
  // Asking for the same range again keeps the timer and the random sequence, so repeated calls do
  // not redraw the speed.
  if (_cruising && _cruising->range == range) return true;
  // Xorshift never leaves 0, so that seed becomes 1. The timer of 0 makes UpdateCruise draw a
  // speed at once.
  _cruising = Cruising{range, seed == 0 ? 1 : seed, 0};
  UpdateCruise(0);
  return true;
}

float TrafficVehicleMotor::Cruising::NextRandom() {  // xorshift32
  Random ^= Random << 13;
  Random ^= Random >> 17;
  Random ^= Random << 5;
  // 24 bits fit a float exactly, so the result stays below 1.
  return float(Random & 0xFFFFFF) / float(1 << 24);
}

void TrafficVehicleMotor::UpdateCruise(float deltaTime) {
  if (!_cruising || (_cruising->Timer -= deltaTime) > 0) return;
  const Cruising::Range& range = _cruising->range;
  _movement.CruiseSpeed = engine::Lerp(range.Minimum, range.Maximum, _cruising->NextRandom());
  _cruising->Timer = engine::Lerp(range.MinimumDuration, range.MaximumDuration, _cruising->NextRandom());
}

bool TrafficVehicleMotor::ConfigureAmbientDriving(float obstacleRange, float maximumSpeed) {
  if (!Settings::Finite(obstacleRange) || obstacleRange < 0 || !Settings::Positive(maximumSpeed) ||
      maximumSpeed > kMostTrafficSpeed) {
    return false;
  }
  // The first call after a Reset sets the desired speed; later ones leave what SetDesiredSpeed
  // chose. PlanSpeeds reads this mode, so it shapes the limits of routes set afterwards.
  if (!std::exchange(_ambient.Enabled, true)) _ambient.DesiredSpeed = maximumSpeed;
  _ambient.Range = std::max(obstacleRange, _settings.SafetyGap);
  _ambient.MaximumSpeed = maximumSpeed;
  return true;
}

void TrafficVehicleMotor::SetDesiredSpeed(float speed) {
  if (_ambient.Enabled && Settings::Finite(speed) && speed >= 0) {
    _ambient.DesiredSpeed = std::min(speed, _ambient.MaximumSpeed);
  }
}

// --- life ---

void TrafficVehicleMotor::Activate(const VehicleMotionState& motion) {
  // Needs a successful TrySetRoute first, which provides the route used below.
  if (!_isReady) return;
  StopRecovery();
  _ambient.Blocked = _ambient.Maneuvering = false;
  _ambient.HasDriven = true;
  _motion = motion;
  _movement.Running = true;
  // Only the part of the velocity along the route counts, and rolling back starts as 0.
  _movement.Speed = std::max(0.0f, Vec3::Dot(motion.Velocity, _route->Evaluate(_movement.Distance).Forward));
  _movement.Acceleration = _movement.Pitch = _movement.Roll = 0;
  _parts.presentation.Activate();
}

void TrafficVehicleMotor::Deactivate(bool preserveRecovery) {
  // The route stays, so a recovering car can take it up again, but Activate needs another
  // TrySetRoute. With `preserveRecovery` the recovery and the presentation are left as they are.
  _movement.Running = _isReady = false;
  if (_parts.observer) _parts.observer->Reset();
  if (preserveRecovery) return;
  StopRecovery();
  _parts.presentation.Deactivate();
}

void TrafficVehicleMotor::Reset() {
  if (_movement.Running) Deactivate(false);
  _recoveryDrive.Stop();
  _isReady = _movement.Arrived = false;
  // Without a route the next TrySetRoute counts as a fresh start, ground check included.
  _route = nullptr;
  _source = nullptr;
  _candidate = {};
  _speedLimits.clear();
  _cruising.reset();
  _ambient = {};
  _movement.Speed = _movement.Acceleration = 0;
  _observation = {};
}

// --- meeting another car ---

TrafficBodyBounds TrafficVehicleMotor::PredictBounds(const TrafficVehicleObserver& observer,
                                                     float time) const {
  // Assumes an even speed: 10 m/s for 0.5 s is 5 m on, where less of the entry offset is left.
  float ahead = _movement.Speed * time;
  engine::Pose pose = _entry.PoseAt(_route->Evaluate(_movement.Distance + ahead), ahead);
  return observer.GetBodyBounds(pose.position, pose.rotation);
}

// Avoiding is the default. It is dropped only for two moving cars of this kind that meet head on,
// both with an observer, whose predicted boxes stay apart over the whole horizon.
bool TrafficVehicleMotor::ShouldAvoidVehicle(const IVehicleTrafficMotor& otherMotor) const {
  auto isUnderWay = [](const TrafficVehicleMotor& motor) {
    return motor._movement.Running && motor._movement.Speed >= 0.5f;
  };
  auto* other = dynamic_cast<const TrafficVehicleMotor*>(&otherMotor);
  if (!other || !isUnderWay(*this) || !isUnderWay(*other)) return true;
  bool isOncoming = Vec3::Dot(_motion.Rotation.Forward(), other->_motion.Rotation.Forward()) < -0.5f;
  auto* ownEyes = dynamic_cast<const TrafficVehicleObserver*>(_parts.observer);
  auto* otherEyes = dynamic_cast<const TrafficVehicleObserver*>(other->_parts.observer);
  if (!isOncoming || !ownEyes || !otherEyes) return true;

  const TrafficObservationSettings& look = _settings.Observation;
  TrafficBodyBounds mine = ownEyes->GetBodyBounds(_motion.Position, _motion.Rotation);
  TrafficBodyBounds his = otherEyes->GetBodyBounds(other->_motion.Position, other->_motion.Rotation);
  // Within a step both boxes are taken to move straight at an even speed. The last step is cut to
  // fit: a horizon of 2 s in steps of 0.75 s gives 0.75, 0.75 and 0.5 s.
  for (float from = 0; from < look.Horizon; from += look.PredictionStep) {
    float to = std::min(from + look.PredictionStep, look.Horizon), length = to - from, time = 0;
    TrafficBodyBounds myNext = PredictBounds(*ownEyes, to), hisNext = other->PredictBounds(*otherEyes, to);
    if (TrafficCollisionPrediction::TryGetContactTime(mine, (myNext.Center - mine.Center) / length, his,
                                                      (hisNext.Center - his.Center) / length, length, time)) {
      return true;
    }
    mine = myNext;
    his = hisNext;
  }
  return false;
}

}  // namespace vehicles
