/*
 * Each look collects the colliders in a sphere around the car and merges them into one actor per
 * owner. It then lays the car's own way out as a row of timed boxes and tests every actor against
 * them. Results gather in one observation in which the lowest value wins, so the order of the
 * actors does not matter. The order of the steps does: the forecast must exist before any actor is
 * judged, and the actors of one look are kept as the reference from which the next one estimates
 * velocities. The speed limit is smoothed over time at the very end.
 */
#include "game/vehicles/physics/traffic/traffic_vehicle_observer.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/vehicles/physics/simulation/vehicle_physics_bridge.h"
#include "game/vehicles/physics/traffic/traffic_route.h"
#include "game/vehicles/physics/traffic_observation_provider.h"

namespace vehicles {

using engine::Bounds;
using engine::Quat;
using engine::Vec3;

namespace {

// Only a start: CaptureActors doubles the buffer when a query fills it, and it never shrinks
// again.
constexpr size_t kFirstQueryCapacity = 512;
constexpr float kLeastForecastSpeed = 2;  // m/s: a standing car that wants to go looks a little ahead
constexpr float kLongestEstimate = 0.5f;  // s between two looks that give a velocity
constexpr float kMostCrossingSpeed = 1;   // m/s sideways of somebody who is followed
// m/s against the car's nose; somebody who rolls back no faster than this can still be followed.
constexpr float kMostOncomingSpeed = 0.1f;

void Lower(float& value, float to) { value = std::min(value, to); }

// The box around start and end also holds corners that a diagonal movement never touches, so it
// suits a first rough test and not a verdict.
Bounds Swept(const Bounds& box, Vec3 movement) {
  Bounds swept = box;
  swept.Add(Bounds{box.min + movement, box.max + movement});
  return swept;
}

// Until the next look, and a little more.
float ContactHorizon(const TrafficVehicleSettings& settings) {
  // With a lead time of 0.3 s and an interval of 0.2 s this is 0.55 s.
  return settings.Observation.PhysicsLeadTime + settings.ObstacleInterval + 0.05f;
}

}  // namespace

// The box lies midway between the axles. A wheelbase of 2.6 m gives a half length of 1.3 + 0.7 = 2
// m, and in height it reaches from 0.5 m below the root to 1 m above it. Body, settings and
// provider are held by reference and must outlive the observer.
TrafficVehicleObserver::TrafficVehicleObserver(engine::RigidBody& body,
                                               const TrafficVehicleSettings& settings, engine::LayerMask mask,
                                               const TrafficVehicleSize& size,
                                               TrafficObservationProvider& provider)
    : _body(body),
      _settings(settings),
      _provider(provider),
      _mask(mask),
      _center(0, 0.25f, (size.Front + size.Rear) / 2),
      _halfExtents(size.Width / 2 + 0.1f, 0.75f, size.Wheelbase() / 2 + 0.7f),
      _colliders(kFirstQueryCapacity) {}

TrafficBodyBounds TrafficVehicleObserver::GetBodyBounds(Vec3 position, const Quat& rotation) const {
  return {position + rotation * _center, _halfExtents, rotation.Forward()};
}

// The remembered actors go together with the clock, because their times were stamped by it. With
// the held limit back at unlimited, the first limit of the next look counts at once.
void TrafficVehicleObserver::Reset() {
  _current.clear();
  _previous.clear();
  _time = _releaseTimer = 0;
  _heldLimit = kUnlimited;
}

TrafficObservation TrafficVehicleObserver::Observe(const TrafficRoute& route, float distance,
                                                   const VehicleMotionState& motion, float desiredSpeed,
                                                   float elapsed, float contactRange) {
  // A contact range above zero asks only whether something is about to be hit: the forecast is
  // shorter, and nobody is followed or given way to.
  const bool contactsOnly = contactRange > 0;
  _time += elapsed;
  CaptureActors(motion.Position, contactsOnly ? contactRange : _settings.Observation.Range);
  // With nobody around, the old forecast stays as it was. That does no harm, since its readers are
  // all called from the loop below.
  if (!_current.empty()) BuildForecast(route, distance, motion, desiredSpeed, contactsOnly);

  TrafficObservation seen;
  for (const TrafficActor& actor : _current) {
    // The velocity of the middle of the box, not of the actor's origin: a box centred 2 m from the
    // origin and turning at 0.5 rad/s adds 1 m/s sideways.
    Vec3 velocity = actor.Velocity + Vec3::Cross(actor.AngularVelocity, actor.Bounds.Center - actor.Position);
    PredictContact(actor, velocity, motion.Velocity, seen);
    if (contactsOnly) continue;
    // With Yields on, only an actor close to the route itself may be followed. One that may not or
    // cannot be followed is still tested for a crossing way.
    const bool mayFollow = !_settings.Observation.Yields || IsOnRoute(actor, route, distance);
    if (!mayFollow || !TryFollow(actor, velocity, motion.Velocity, seen)) {
      GiveWay(actor, velocity, motion.Speed(), seen);
    }
  }
  // The swap keeps the memory of both lists; CaptureActors clears the older one before it fills
  // it.
  std::swap(_previous, _current);

  seen.CandidateCount = int(_participants.size());
  seen.Saturated = seen.CandidateCount > Capacity;
  // Beyond the capacity the list of actors is incomplete, so no limit drawn from it can be relied
  // on, and the car is told to stop.
  if (seen.Saturated) seen.SpeedLimit = seen.ClearDistance = 0;
  // Comes last, so that a stop for saturation also counts at once and is also released with a
  // delay.
  seen.SpeedLimit = HoldLimit(seen.SpeedLimit, elapsed);
  return seen;
}

// A lower limit counts at once, a higher one only when it has lasted.
float TrafficVehicleObserver::HoldLimit(float limit, float elapsed) {
  // An equal limit winds the timer up again too. With a delay of 0.5 s and looks 0.2 s apart, the
  // timer runs 0.3, 0.1, -0.1, so a higher limit is let through at the third look.
  if (limit <= _heldLimit) {
    _heldLimit = limit;
    _releaseTimer = _settings.Observation.ReleaseDelay;
  } else if ((_releaseTimer -= elapsed) <= 0) {
    _heldLimit = limit;
  }
  return _heldLimit;
}

void TrafficVehicleObserver::CaptureActors(Vec3 position, float radius) {
  const bool shared = engine::TheClock().IsInStep();
  if (shared) _provider.BeginFixedStep();
  size_t count = 0;
  // A full buffer may have cut off some results, so the query is repeated with twice the room
  // until a place stays free.
  while ((count = size_t(engine::ThePhysics().OverlapSphere(position, radius, _mask, _colliders))) ==
         _colliders.size()) {
    _colliders.resize(count * 2);
  }

  const float minimumMass = VehicleContactResponse::GetMinimumTrafficContactMass(&_body);
  _current.clear();
  _participants.clear();
  for (const engine::Found& found : std::span(_colliders).first(count)) {
    TrafficActor actor;
    if (!found.collider || !TryCapture(*found.collider, shared, minimumMass, actor)) continue;
    // A car made of several colliders stays one actor: its box grows, while velocity and mass stay
    // those of the collider found first.
    if (auto same = std::ranges::find(_current, actor.OwnerId, &TrafficActor::OwnerId);
        same != _current.end()) {
      same->Bounds = same->Bounds.Encapsulate(actor.Bounds);
      continue;
    }
    if (std::ranges::find(_participants, actor.Participant) == _participants.end()) {
      _participants.push_back(actor.Participant);
    }
    // Leaves one participant more than the capacity in the list, which is how Observe recognises
    // saturation.
    if (_participants.size() > size_t(Capacity)) return;
    _current.push_back(actor);
  }
}

// The car's own parts are refused twice, by the collider and by the owner that the provider names
// for it. On false the actor may already be partly filled.
bool TrafficVehicleObserver::TryCapture(engine::Collider& collider, bool shared, float minimumMass,
                                        TrafficActor& actor) const {
  const engine::Node& car = _body.GetNode();
  if (collider.AttachedBody() == &_body || collider.GetNode().IsBelow(car)) return false;
  actor = _provider.GetShape(collider, shared);
  if (!actor.Owner || actor.ContactMass < minimumMass || actor.Owner->IsBelow(car)) return false;
  actor.Time = _time;
  if (!actor.EstimateVelocity) return true;

  auto before = std::ranges::find(_previous, actor.OwnerId, &TrafficActor::OwnerId);
  // Without an earlier sighting of the same generation, the actor keeps the velocity it came with.
  if (before == _previous.end() || before->Generation != actor.Generation) return true;
  float passed = _time - before->Time;
  Vec3 moved = actor.Position - before->Position;
  // A tiny time would blow up the quotient, an old sighting says little about now, and a move
  // longer than the range is a jump and not driving. Otherwise 1.5 m in 0.1 s gives 15 m/s.
  if (passed > 0.001f && passed <= kLongestEstimate && moved.Length() < _settings.Observation.Range) {
    actor.Velocity = moved / passed;
  }
  return true;
}

void TrafficVehicleObserver::BuildForecast(const TrafficRoute& route, float distance,
                                           const VehicleMotionState& motion, float desiredSpeed,
                                           bool contactsOnly) {
  const TrafficObservationSettings& look = _settings.Observation;
  const float speed = std::max(motion.Speed(), std::min(desiredSpeed, kLeastForecastSpeed));
  // On an open route the forecast halts at the end instead of running past it.
  const float room = route.Looped() ? kUnlimited : route.Length() - distance;
  // The car may stand beside its route; the forecast keeps that offset all the way.
  const Vec3 offset = motion.Position - route.PositionAt(distance);
  // A horizon of 3 s in steps of 0.25 s gives 12 steps, and 13 moments with the present one.
  const int steps =
      int(std::ceil((contactsOnly ? look.PhysicsLeadTime : look.Horizon) / look.PredictionStep));

  // The first moment is the real pose, and the other methods read it as the car's present box.
  _forecast.assign(1, {GetBodyBounds(motion.Position, motion.Rotation), 0, 0});
  for (int i = 1; i <= steps; ++i) {
    float time = std::min(look.Horizon, look.PredictionStep * float(i)), ahead = std::min(speed * time, room);
    TrafficRouteSample there = route.Evaluate(distance + ahead);
    _forecast.push_back(
        {GetBodyBounds(there.Position + offset, Quat::LookRotation(there.Forward)), time, ahead});
  }
  // The region serves GiveWay alone, which a look for contacts skips.
  if (contactsOnly) return;

  _region = Swept(_forecast[0].Bounds.WorldBounds(), motion.Velocity * ContactHorizon(_settings));
  for (const Moment& moment : _forecast) _region.Add(moment.Bounds.WorldBounds());
  _region = Bounds::FromCenter(_region.Center(), _region.Size() + Vec3::One() * (2 * look.Margin));
}

// Needs a moment after the given one. The car glides in a straight line between the two boxes
// without turning. The actor is first moved on to the start of that stretch: at 5 m/s and a moment
// 1 s ahead, by 5 m.
bool TrafficVehicleObserver::TryGetContact(size_t moment, const TrafficBodyBounds& box, Vec3 velocity,
                                           float margin, float horizon, float& time) const {
  const Moment &from = _forecast[moment], &to = _forecast[moment + 1];
  float length = to.Time - from.Time;
  return TrafficCollisionPrediction::TryGetContactTime(
      from.Bounds, (to.Bounds.Center - from.Bounds.Center) / length, box.Move(velocity * from.Time, margin),
      velocity, std::min(length, horizon), time);
}

// Straight on as both move now, and along the route.
void TrafficVehicleObserver::PredictContact(const TrafficActor& actor, Vec3 velocity, Vec3 ownVelocity,
                                            TrafficObservation& seen) const {
  const float lead = _settings.Observation.PhysicsLeadTime;
  float time = 0;
  if ((velocity - ownVelocity).Length() >= _settings.Observation.MinimumImpactSpeed &&
      TrafficCollisionPrediction::TryGetContactTime(_forecast[0].Bounds, ownVelocity, actor.Bounds, velocity,
                                                    ContactHorizon(_settings), time)) {
    // Contacts later than the lead time but within the horizon only lower the time to collision.
    seen.RequiresPhysics |= time <= lead;
    Lower(seen.TimeToCollision, time);
  }
  // The stretches are tried in order of time, so the first hit is the earliest and ends the
  // search. The last one is cut off at the lead time.
  for (size_t i = 0; i + 1 < _forecast.size() && _forecast[i].Time < lead; ++i) {
    if (!TryGetContact(i, actor.Bounds, actor.Velocity, 0, lead - _forecast[i].Time, time)) continue;
    seen.RequiresPhysics = true;
    return Lower(seen.TimeToCollision, _forecast[i].Time + time);
  }
}

// The speed from which the car can still slow to `speedAtGap` before a gap has closed.
float TrafficVehicleObserver::StoppingSpeed(float gap, float speed, float speedAtGap) const {
  // From v² = u² + 2as. A gap of 20 m less 2 m of safety and 6 m of headway leaves 12 m; braking
  // at 3 m/s² towards a standing car allows √72, about 8.5 m/s. With no free way left, the result
  // is the speed at the gap.
  float free = std::max(gap - _settings.SafetyGap - _settings.Headway(speed), 0.0f);
  return std::sqrt(speedAtGap * speedAtGap + 2 * _settings.PlannedBraking() * free);
}

// In a turn the bonnet points at cars that wait in other lanes, and the car would stop for them for ever.
bool TrafficVehicleObserver::IsOnRoute(const TrafficActor& actor, const TrafficRoute& route,
                                       float distance) const {
  const float room = _halfExtents.x + _settings.Observation.Margin;
  const TrafficBodyBounds& box = actor.Bounds;
  const Vec3 offset = box.Center - _forecast[0].Bounds.Center;
  float there = 0;
  // The search radius includes the whole size of the box, so a long vehicle whose middle is far
  // off still gets to the exact sideways test below.
  if (Vec3::Dot(offset, _forecast[0].Bounds.Forward) <= 0 ||
      !route.TryProjectWindow(box.Center, distance, distance + _settings.Observation.Range,
                              room + box.HalfExtents.Length(), there)) {
    return false;
  }
  const TrafficRouteSample beside = route.Evaluate(there);
  const Vec3 right = Vec3::Cross(Vec3::Up(), beside.Forward);
  return std::fabs(Vec3::Dot(box.Center - beside.Position, right)) < room + box.Radius(right);
}

// Somebody ahead in the lane, who stands or goes the same way.
bool TrafficVehicleObserver::TryFollow(const TrafficActor& actor, Vec3 velocity, Vec3 ownVelocity,
                                       TrafficObservation& seen) const {
  const TrafficBodyBounds& own = _forecast[0].Bounds;
  const float margin = _settings.Observation.Margin;
  Vec3 offset = actor.Bounds.Center - own.Center;
  float ahead = Vec3::Dot(offset, own.Forward), speedAhead = Vec3::Dot(actor.Velocity, own.Forward);
  // The height counts as well, so a car on a bridge above is not in the lane.
  bool inLane =
      std::fabs(Vec3::Dot(offset, own.Right)) < own.HalfExtents.x + actor.Bounds.Radius(own.Right) + margin &&
      std::fabs(offset.y) < own.HalfExtents.y + actor.Bounds.HalfExtents.y;
  if (ahead <= 0 || !inLane || speedAhead < -kMostOncomingSpeed ||
      std::fabs(Vec3::Dot(actor.Velocity, own.Right)) > kMostCrossingSpeed) {
    return false;
  }

  // Between the two boxes, not their centres: 12 m ahead with half lengths of 2 m each and a
  // margin of 0.3 m leaves 7.7 m. Boxes that overlap give 0.
  float gap = std::max(ahead - own.HalfExtents.z - actor.Bounds.Radius(own.Forward) - margin, 0.0f);
  Lower(seen.ClearDistance, gap);
  Lower(seen.SpeedLimit, StoppingSpeed(gap, ownVelocity.Length(), speedAhead));
  float closing = Vec3::Dot(own.Forward, ownVelocity - velocity);
  if (closing > 0.001f && gap / closing <= _settings.Observation.Horizon)
    Lower(seen.TimeToCollision, gap / closing);
  return true;
}

// Somebody whose way crosses the route.
void TrafficVehicleObserver::GiveWay(const TrafficActor& actor, Vec3 velocity, float speed,
                                     TrafficObservation& seen) const {
  const TrafficObservationSettings& look = _settings.Observation;
  // Spares the walk through the forecast for actors that cannot come near it within the horizon.
  if (!Swept(actor.Bounds.WorldBounds(), velocity * look.Horizon).Intersects(_region)) return;
  for (size_t i = 0; i + 1 < _forecast.size(); ++i) {
    float time = 0;
    if (!TryGetContact(i, actor.Bounds, velocity, look.Margin, kUnlimited, time)) continue;
    const Moment &from = _forecast[i], &to = _forecast[i + 1];
    // Moments at 1 s and 5 m and at 1.25 s and 6.25 m, with contact 0.1 s after the first, give
    // 5.5 m.
    float gap = engine::Lerp(from.Distance, to.Distance, time / (to.Time - from.Time));
    Lower(seen.ClearDistance, gap);
    // The speed at the gap is 0, because somebody who crosses does not clear the way by driving on
    // ahead.
    Lower(seen.SpeedLimit, StoppingSpeed(gap, speed, 0));
    return Lower(seen.TimeToCollision, from.Time + time);
  }
}

}  // namespace vehicles
