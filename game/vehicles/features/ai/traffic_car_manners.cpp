// How the drivers of the traffic get along with others: how fast they may go, the horn, and what they do when nothing moves.

#include <algorithm>
#include <array>

#include "engine/engine.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/vehicles/features/ai/traffic_car_driver_brain.h"
#include "game/vehicles/features/driving/driver_settings.h"
#include "game/vehicles/physics/simulation/vehicle_physics_bridge.h"
#include "game/vehicles/physics/traffic/traffic_body_bounds.h"
#include "game/vehicles/physics/traffic/traffic_vehicle_motor.h"

namespace vehicles {

using engine::Vec3;

namespace {

constexpr float kCrawl = 0.5f;          // m/s
constexpr float kNudging = 0.8f;        // m/s at which a car fells nobody
constexpr float kHalfLane = 1.5f;       // m to each side that he wants free
constexpr float kGentleBraking = 3.2f;  // m/s²
// Seconds of waiting after which he honks, drives round the car ahead, and drives on whatever is there.
constexpr float kHornEvery = 2.5f, kQueueTime = 4, kPatience = 9;
constexpr float kPersonGap = 3, kLeaderGap = 8;  // m of his outlook that he leaves free
constexpr float kHeadway = 0.5f;                 // s that he keeps behind the leader
constexpr float kPersonPatience = 10;            // s; he honks in the second half
constexpr float kAlarmSpeed = 4;       // m/s from which he honks at somebody for whom he must brake hard
constexpr float kAlarmBraking = 4.5f;  // m/s²: so hard
constexpr float kPullingAway = 6;      // s that a new car is given for it
constexpr float kPassingSpeed = 7;     // m/s past something that stands in the road
constexpr int kLongestQueue = 32;      // cars
constexpr float kBackingOff = 6, kThenWaits = 2;  // s

float StoppingSpeed(float way) { return std::sqrt(2 * kGentleBraking * std::max(way, 0.0f)); }

bool IsPlayerOnFoot(const engine::Collider& collider) {
  return dynamic_cast<const engine::CharacterCapsule*>(&collider);
}

// A lorry has no simulation, but it has seats.
bool IsDriven(const engine::Collider& collider, const VehicleSimulationController* simulation) {
  if (simulation) return simulation->Driver() != VehicleDriverKind::None;
  const auto* seats = collider.GetNode().GetInParents<IEnterableVehicle>();
  return seats && seats->HasDriver();
}

// Whether the player stands within the way that this car needs to stop, in this direction. At a crawl it hurts nobody.
bool WouldRunHimDown(const engine::RigidBody& car, Vec3 direction) {
  constexpr float kHarmless = 0.6f, kBraking = 4, kNoseAndGap = 5;  // m/s, m/s², m
  const float speed = car.Velocity().Flat().Length();
  if (speed < kHarmless) return false;
  std::array<engine::Hit, 4> hits;
  int count = engine::ThePhysics().BoxCastAll(
      car.Position(), {kHalfLane + 0.3f, 1, 0.1f}, engine::Quat::LookRotation(direction), direction,
      kNoseAndGap + speed * speed / (2 * kBraking),
      engine::LayerMask(core::TagsLayers::MaskOf({core::TagsLayers::LayerPlayer})), hits);
  return std::any_of(hits.begin(), hits.begin() + count,
                     [](const engine::Hit& hit) { return IsPlayerOnFoot(*hit.collider); });
}

}  // namespace

// --- speeds, m/s ---

float TrafficCarDriverBrain::AllowedSpeed() const {
  return std::min({SpeedUpTo(_manners.StopLine), SpeedUpTo(_manners.HeldAt), SpeedForPerson(),
                   SpeedBehindLeader(), _manners.IsPassing ? kPassingSpeed : kUnlimited});
}

bool TrafficCarDriverBrain::IsHeldUp() const { return AllowedSpeed() <= kNudging; }

bool TrafficCarDriverBrain::IsTooFast() const {
  constexpr float kOverspeed = 0.5f;  // m/s above what is allowed, from which he brakes hard
  // The line and the leader don't keep him from backing out.
  const float allowed =
      Input.GetAcceleration() < 0 && HasObstacleManeuver() ? SpeedForPerson() : AllowedSpeed();
  return allowed < kCrawl || Motion().Speed() > allowed + (allowed > kNudging ? kOverspeed : 0);
}

void TrafficCarDriverBrain::WaitBefore(Vec3 line) {
  auto ahead = [this](Vec3 place) { return Vec3::Dot(place - CurrentPosition, VehicleTransform->Forward()); };
  if (!_manners.StopLine || ahead(line) < ahead(*_manners.StopLine)) _manners.StopLine = line;
}

float TrafficCarDriverBrain::SpeedUpTo(const std::optional<Vec3>& line) const {
  if (!line) return kUnlimited;
  const Vec3 way = (*line - CurrentPosition).Flat();
  return Vec3::Dot(way, VehicleTransform->Forward()) > 0 ? StoppingSpeed(way.Length()) : 0;
}

// Who will not leave the road is edged out of the way in the end.
float TrafficCarDriverBrain::SpeedForPerson() const {
  const float speed = std::max(StoppingSpeed(_manners.Ahead.ToPerson - kPersonGap),
                               _manners.WaitedForPerson < kPersonPatience ? 0 : kNudging);
  return _manners.Ahead.IsBrushing ? std::min(speed, kNudging) : speed;
}

bool TrafficCarDriverBrain::WaitsForPerson() const { return _manners.Ahead.ToPerson <= kPersonGap; }

// A gliding car keeps its distance by itself.
float TrafficCarDriverBrain::SpeedBehindLeader() const {
  if (IsUsingTraffic() || !Queues()) return kUnlimited;
  const float his =
      std::max(Vec3::Dot(_manners.Ahead.Leader->Motion().Velocity, VehicleTransform->Forward()), 0.0f);
  const float free = _manners.Ahead.ToLeader - kLeaderGap - kHeadway * Motion().Speed();
  return StoppingSpeed(free + his * his / (2 * kGentleBraking));
}

// Whether the car ahead is under way, or will be soon. Only one that is in trouble is worth getting round.
bool TrafficCarDriverBrain::Queues() const {
  const TrafficCarDriverBrain* ahead = this;
  for (int place = 0; place < kLongestQueue; ++place) {
    ahead = ahead->_manners.Ahead.Leader.Get();
    if (!ahead || !ahead->OwnsVehicle()) return false;
    const bool isNew =
        ahead->_manners.Seated < kPullingAway && (!ahead->Motor() || !ahead->Motor()->HasDrivenInTraffic());
    if (isNew || ahead->IsUsingTraffic() || ahead->WaitsAtLine() || ahead->WaitsForPerson()) return true;
    if (!ahead->HasObstacleManeuver() && ahead->Motion().Speed() > kCrawl) return true;
  }
  return false;
}

// --- patience and the horn ---

void TrafficCarDriverBrain::MeasureWaiting(float deltaTime) {
  constexpr float kSamePlace = 3;  // m; a car that shuffles there gets nowhere
  _manners.Seated += deltaTime;
  _manners.Stood += deltaTime;
  _manners.BackedOff += deltaTime;
  if (Vec3::Distance(CurrentPosition, _manners.StoodAt) <= kSamePlace) return;
  _manners.StoodAt = CurrentPosition;
  _manners.Stood = 0;
  _manners.Honks = 0;
}

void TrafficCarDriverBrain::WaitForPerson(float deltaTime) {
  WarnPerson(deltaTime);
  const float before = _manners.WaitedForPerson;
  if (_manners.Ahead.ToPerson > 2 * kPersonGap) _manners.WaitedForPerson = 0;
  if (!WaitsForPerson()) return;
  const float waited = _manners.WaitedForPerson += deltaTime;
  if (waited > kPersonPatience / 2 && int(before / kHornEvery) < int(waited / kHornEvery)) Honk();
}

void TrafficCarDriverBrain::WarnPerson(float deltaTime) {
  _manners.HornRest = std::max(_manners.HornRest - deltaTime, 0.0f);
  if (_manners.Ahead.ToPerson == kUnlimited || _manners.HornRest > 0) return;
  const float speed = Motion().Speed(), room = std::max(_manners.Ahead.ToPerson - kPersonGap, 0.0f);
  if (speed < kAlarmSpeed || speed * speed < 2 * kAlarmBraking * room) return;
  _manners.HornRest = kHornEvery;
  Honk();
}

// Whoever keeps him waiting hears the horn, and in the end he pushes on.
bool TrafficCarDriverBrain::LosesPatience(float deltaTime) {
  const bool knowsWhy =
      WaitsAtLine() || WaitsForPerson() || (Queues() && _manners.Ahead.ToLeader < 2 * kLeaderGap);
  bool waits = !knowsWhy && Motor()->Observation().SpeedLimit < kCrawl && Motor()->Motion().Speed() < kCrawl;
  const float before = std::exchange(_manners.Waited, waits ? _manners.Waited + deltaTime : 0);
  if (int(before / kHornEvery) < int(_manners.Waited / kHornEvery)) Honk();
  if (_manners.Waited < kPatience) return false;
  _manners.Waited = 0;
  return true;
}

// Where nothing moves he soon gives it up: a whole queue would blare for minutes.
void TrafficCarDriverBrain::Honk() {
  constexpr int kAtOnce = 3;
  constexpr float kThenEvery = 30;  // s
  if (_manners.Honks >= kAtOnce && _manners.Stood - _manners.HonkedAfter < kThenEvery) return;
  ++_manners.Honks;
  _manners.HonkedAfter = _manners.Stood;
  CarDriverBrain::Honk();
}

// --- backing off ---

void TrafficCarDriverBrain::BackOff() {
  constexpr float kNotAgainFor = 25;  // s
  if (_manners.BackedOff < kNotAgainFor || !SteeringBackwards()) return;
  if (IsUsingTraffic() && !Simulation()->TryBeginTrafficManeuver()) return;
  _manners.BacksOff = kBackingOff + kThenWaits;
  _manners.BackedOff = 0;
}

bool TrafficCarDriverBrain::HasBackedOff() const {
  return _manners.BacksOff > 0 && _manners.BacksOff < kThenWaits;
}

void TrafficCarDriverBrain::Reverse(float deltaTime) {
  constexpr float kSpeed = 2, kPedal = 0.4f;  // m/s
  _manners.BacksOff -= deltaTime;
  const std::optional<float> steering = SteeringBackwards();
  if (!steering) _manners.BacksOff = std::min(_manners.BacksOff, kThenWaits);
  const bool waits = _manners.BacksOff <= kThenWaits;
  Input.SetSteering(steering.value_or(0));
  Input.SetAcceleration(waits || Motion().Speed() > kSpeed ? 0 : -kPedal);
  Input.SetBraking(waits);
}

// Along his lane, as long as he is in it and nobody is behind him.
std::optional<float> TrafficCarDriverBrain::SteeringBackwards() const {
  constexpr float kBehind = 20, kBeside = 2.5f, kAskew = 40;  // m, m, degrees
  constexpr float kTurnBack = 12, kGain = 0.06f;  // degrees for each metre beside it; for each degree
  using core::TagsLayers;
  static const engine::LayerMask things =
      engine::LayerMask(TagsLayers::MaskOf({TagsLayers::LayerPlayer}) | TagsLayers::GetAICharacterLayer() |
                        TagsLayers::GetVehiclesLayer());
  const TrafficRoute* route = Motor() ? Motor()->Route() : nullptr;
  float there = 0;
  if (!route || IsBlockedBehind(things) ||
      !route->TryProjectWindow(CurrentPosition, Motor()->Distance() - kBehind, Motor()->Distance() + kBeside,
                               kBeside, there)) {
    return std::nullopt;
  }
  const TrafficRouteSample lane = route->Evaluate(there);
  const Vec3 right = Vec3::Cross(Vec3::Up(), lane.Forward);
  const float aside = Vec3::Dot(CurrentPosition - lane.Position, right),
              askew = Vec3::Angle(VehicleTransform->Forward().Flat(), lane.Forward.Flat()) *
                      (Vec3::Dot(VehicleTransform->Forward(), right) < 0 ? -1.0f : 1.0f);
  if (std::fabs(askew) > kAskew) return std::nullopt;
  return engine::Clamp((askew - aside * kTurnBack) * kGain, -1.0f, 1.0f);
}

// --- what is in his way ---

// Round an obstacle he will turn back along the road, to where the player may have got out of it.
bool TrafficCarDriverBrain::RunsPlayerDown() const {
  if (WouldRunHimDown(*VehicleRigidbody, VehicleRigidbody->Velocity().Flat().Normalized())) return true;
  const TrafficRoute* route = Motor() ? Motor()->Route() : nullptr;
  return route && Input.GetAcceleration() > 0 && (HasObstacleManeuver() || !KeepsToRoute()) &&
         WouldRunHimDown(*VehicleRigidbody, route->Evaluate(Motor()->Distance()).Forward.Flat().Normalized());
}

bool TrafficCarDriverBrain::ShouldAvoidObstacle(engine::Collider& obstacle) {
  if (!Simulation()) return true;
  if (IsHeldBack() || (WaitsAtLine() && IsUsingTraffic())) return false;  // he stops before it anyway
  // The motor keeps its distance from the player and from a car that has a driver: they will soon move on.
  const VehicleSimulationController* other = VehiclePhysicsBridge::ResolveSimulation(&obstacle.GetNode());
  if (other && Queues() && other == _manners.Ahead.Leader->Simulation()) return false;
  bool movesOn = IsPlayerOnFoot(obstacle) || IsDriven(obstacle, other);
  bool queues = IsUsingTraffic() && Motor()->Yields() && _manners.Waited < kQueueTime && movesOn;
  return !queues && Simulation()->ShouldAvoidObstacle(&obstacle) && IsInHisWay(obstacle);
}

// The cone ahead also takes in the cars at the kerb, and he would swerve round every one of them.
bool TrafficCarDriverBrain::IsInHisWay(const engine::Collider& obstacle) const {
  const TrafficBodyBounds box = TrafficBodyBounds::FromCollider(obstacle);
  Vec3 onHisWay = CurrentPosition, right = VehicleTransform->Right();
  if (KeepsToRoute()) {
    const TrafficRoute& route = *Motor()->Route();
    const float here = Motor()->Distance(), reach = Settings->checkObstacleRadius + box.HalfExtents.Length();
    float there = 0;
    if (!route.TryProjectWindow(box.Center, here, here + 2 * reach, reach, there)) return false;
    const TrafficRouteSample beside = route.Evaluate(there);
    onHisWay = beside.Position;
    right = Vec3::Cross(Vec3::Up(), beside.Forward);
  }
  return std::fabs(Vec3::Dot(box.Center - onHisWay, right)) < box.Radius(right) + kHalfLane;
}

}  // namespace vehicles
