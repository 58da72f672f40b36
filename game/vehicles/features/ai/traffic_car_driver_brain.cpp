#include "game/vehicles/features/ai/traffic_car_driver_brain.h"

#include <algorithm>
#include <array>

#include "engine/engine.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/vehicles/features/driving/driver_settings.h"
#include "game/vehicles/physics/simulation/vehicle_physics_bridge.h"
#include "game/vehicles/physics/traffic/traffic_body_bounds.h"
#include "game/vehicles/physics/traffic/traffic_vehicle_motor.h"

namespace vehicles {

using engine::Vec3;
using Mode = VehicleSimulationMode;

namespace {

constexpr float kKmh = 3.6f;              // in one m/s
constexpr float kStartRetry = 0.25f;      // s between attempts to get into traffic
constexpr float kStuckSample = 0.5f;      // s
constexpr float kBounce = 1;              // m up or down that are no progress
constexpr float kBrakeLightsFrom = 0.1f;  // m/s²
constexpr float kHalfLane = 1.5f;         // m to each side that he wants free
constexpr float kCrawl = 0.5f;            // m/s
constexpr float kGentleBraking = 3.2f;    // m/s²
// Seconds of waiting after which he honks, drives round the car ahead, and drives on whatever is there.
constexpr float kHornEvery = 2.5f, kQueueTime = 4, kPatience = 9;
constexpr float kPersonGap = 3, kLeaderGap = 8;  // m of his outlook that he leaves free
constexpr float kHeadway = 0.5f;                 // s that he keeps behind the leader
constexpr float kNudging = 0.8f;                 // m/s at which a car fells nobody
constexpr float kPersonPatience = 10;            // s; he honks in the second half
constexpr float kAlarmSpeed = 4;            // m/s from which he honks at somebody for whom he must brake hard
constexpr float kAlarmBraking = 4.5f;       // m/s²: so hard
constexpr float kOverspeed = 0.5f;          // m/s above what is allowed, from which he brakes hard
constexpr float kPullingAway = 6;           // s that a new car is given for it
constexpr float kWaitingPathDistance = 60;  // m
constexpr float kPassingSpeed = 7;          // m/s past something that stands in the road
constexpr float kSamePlace = 3;             // m; a car that shuffles there gets nowhere
constexpr int kLongestQueue = 32;           // cars
constexpr float kBackingOff = 6, kThenWaits = 2;  // s

float StoppingSpeed(float way) { return std::sqrt(2 * kGentleBraking * std::max(way, 0.0f)); }

bool IsDrivable(const TrafficPath& path) { return path && path->size() >= 2; }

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

TrafficCarDriverBrain::TrafficCarDriverBrain(const DriverSettings* settings) : CarDriverBrain(settings) {
  Input.UsesTrafficSimulation = true;
}

VehicleSimulationController* TrafficCarDriverBrain::Simulation() const {
  return _routing.Controller ? _routing.Controller->Simulation() : nullptr;
}

TrafficVehicleMotor* TrafficCarDriverBrain::Motor() const {
  return Simulation() ? dynamic_cast<TrafficVehicleMotor*>(Simulation()->TrafficMotor()) : nullptr;
}

bool TrafficCarDriverBrain::IsIn(Mode mode) const { return Simulation() && Simulation()->Mode() == mode; }
bool TrafficCarDriverBrain::IsUsingTraffic() const { return HasVehicle() && IsIn(Mode::Traffic); }

bool TrafficCarDriverBrain::KeepsToRoute() const {
  constexpr float kOnRoute = 2;  // m beside it
  if (IsUsingTraffic()) return true;
  const TrafficVehicleMotor* motor = Motor();
  return motor && motor->Route() && !motor->RequiresObstacleDriving() &&
         (motor->Route()->PositionAt(motor->Distance()) - CurrentPosition).Flat().Length() < kOnRoute;
}

bool TrafficCarDriverBrain::CanUseTraffic() const {
  return _routing.Controller && _routing.Controller->SupportsAmbientTraffic();
}

bool TrafficCarDriverBrain::OwnsVehicle() const {
  if (!HasVehicle() || _routing.Cancelled) return false;
  const VehicleSimulationController* simulation = Simulation();
  return !simulation || (simulation->Generation() == _routing.Generation && simulation->IsDrivenBy(&Input));
}

VehicleMotionState TrafficCarDriverBrain::Motion() const {
  if (Simulation()) return Simulation()->CaptureMotion();
  return {VehicleGroundContact::Unknown, VehicleRigidbody->Position(), VehicleRigidbody->Rotation(),
          VehicleRigidbody->Velocity()};
}

void TrafficCarDriverBrain::WantTraffic() {
  _routing.Preparing = IsDrivable(_routing.Path) && CanUseTraffic();
  _routing.WaitingForSupport = true;
  _routing.PrepareTime = 0;
}

void TrafficCarDriverBrain::ClearDrivingInput() {
  Input.SetSteering(0);
  Input.SetAcceleration(0);
  Input.SetBraking(true);
}

// --- seat and path ---

bool TrafficCarDriverBrain::EnterVehicle(IEnterableVehicle* enterable) {
  if (HasVehicle() || !CarDriverBrain::EnterVehicle(enterable)) return false;
  _routing.Cancelled = false;
  _routing.Seated = _routing.Stood = _routing.BacksOff = 0;
  _routing.Stuck.reset();
  ++_routing.Session;
  _routing.Controller = Vehicle->GetController<IVehicleTrafficController>();
  _routing.Generation = Simulation() ? Simulation()->Generation() : 0;
  _routing.PreviousMode = Simulation() ? Simulation()->Mode() : Mode::DravoDriving;
  if (IsMoving()) WantTraffic();
  return true;
}

void TrafficCarDriverBrain::OnExitVehicle() {
  _routing.Path = nullptr;
  ++_routing.Session;
  ++_routing.Version;
  _routing.Controller.Clear();
  _routing.Pending.reset();
  _routing.Stuck.reset();
  _routing.StopLine.reset();
  _routing.HeldAt.reset();
  _routing.Ahead = {};
  _routing.Preparing = false;
  _routing.Cancelled = true;
  ClearDrivingInput();
  CarDriverBrain::OnExitVehicle();
}

void TrafficCarDriverBrain::SetWaypoints(TrafficPath positions, bool looped, bool brakeOnReach) {
  CarDriverBrain::SetWaypoints(positions, looped, brakeOnReach);
  _routing.Path = std::move(positions);
  ++_routing.Version;
  _routing.Pending.reset();
  _routing.DestinationNotified = false;
  _routing.RequestRetry = _routing.BacksOff = 0;
  WantTraffic();
  if (!IsMoving() && IsUsingTraffic()) Simulation()->SetTrafficEligibility(false);
}

// --- a frame. Each step may change the mode, so each asks for it anew. ---

void TrafficCarDriverBrain::Update(float deltaTime) {
  if (_routing.Cancelled) return;
  _routing.Seated += deltaTime;
  _routing.Stood += deltaTime;
  _routing.BackedOff += deltaTime;
  if (Vec3::Distance(CurrentPosition, _routing.StoodAt) > kSamePlace)
    _routing.StoodAt = CurrentPosition, _routing.Stood = 0, _routing.Honks = 0;
  _routing.RequestRetry = std::max(_routing.RequestRetry - deltaTime, 0.0f);
  VehicleSimulationController* simulation = Simulation();
  if (!simulation) return DriveByHand(deltaTime);
  if (!KeepUpWith(*simulation)) return ClearDrivingInput();

  WaitForPerson(deltaTime);
  if (IsIn(Mode::PassivePhysics) && IsMoving() && CanUseTraffic()) TryToRecover(*simulation);
  if (_routing.Preparing) PrepareTraffic(deltaTime);
  if (IsIn(Mode::Traffic)) GuideMotor(deltaTime);
  if (!OwnsVehicle()) return;

  bool holdsStill = _routing.Preparing && _routing.WaitingForSupport;
  if (IsIn(Mode::Traffic)) {
    FollowProgress();
  } else if (simulation->IsAlive() && IsIn(Mode::PassivePhysics) && simulation->UsesTrafficSimulation()) {
    DrivePassive(deltaTime);
  } else if (simulation->IsAlive() && IsIn(Mode::DravoDriving) && !holdsStill) {
    DriveByHand(deltaTime);
  } else {
    ClearDrivingInput();
  }
}

// Takes in what has happened to the car since the last frame. False while it is out of his hands.
bool TrafficCarDriverBrain::KeepUpWith(VehicleSimulationController& simulation) {
  if (!IsIn(Mode::PassivePhysics)) _routing.Stuck.reset();
  if (!OwnsVehicle()) {
    _routing.Cancelled = true;
    _routing.Pending.reset();
    _isMoving = false;
    return false;
  }
  if (_routing.Pending && !simulation.IsCurrent(_routing.Pending->Token)) CancelPendingRequest();
  bool modeChanged = std::exchange(_routing.PreviousMode, simulation.Mode()) != simulation.Mode();
  if (modeChanged && IsIn(Mode::DravoDriving) && IsMoving()) WantTraffic();

  bool isHeld = IsIn(Mode::PassivePhysics) && simulation.PhysicsInteractionCount() > 0;
  if (!simulation.IsBeingPlaced() && !isHeld) return true;
  _routing.Stuck.reset();
  if (simulation.IsBeingPlaced() && simulation.UsesTrafficSimulation() && IsMoving())
    _routing.Preparing = true;
  return false;
}

void TrafficCarDriverBrain::TryToRecover(VehicleSimulationController& simulation) {
  if (_routing.Controller->TryRecoverTraffic(_routing.Path, simulation.CaptureToken())) {
    _routing.Preparing = _routing.WaitingForSupport = false;
  } else if (simulation.UsesTrafficSimulation() &&
             (!simulation.IsTrafficEligible() || !Motor() || !Motor()->Route())) {
    _routing.Preparing = true;
  }
}

bool TrafficCarDriverBrain::TryStartTraffic() {
  _routing.WaitingForSupport = false;
  return _routing.Controller->TryStartTraffic(_routing.Path, Settings, Simulation()->CaptureToken(),
                                              Waypointer.IsLooped());
}

void TrafficCarDriverBrain::PrepareTraffic(float deltaTime) {
  const bool canPrepare = _routing.Controller->CanPrepareTraffic();
  if (IsIn(Mode::PassivePhysics)) {
    if ((_routing.PrepareTime -= deltaTime) > 0 || !canPrepare) return;
    _routing.PrepareTime = kStartRetry;
    if (TryStartTraffic()) _routing.Preparing = false;
  } else if (canPrepare) {
    _routing.Preparing = false;
    if (!TryStartTraffic() && OwnsVehicle() && IsIn(Mode::Traffic))
      Simulation()->SetTrafficEligibility(false);
  } else if ((_routing.PrepareTime -= deltaTime) <= 0) {
    _routing.Preparing = false;
  }
}

void TrafficCarDriverBrain::GuideMotor(float deltaTime) {
  Waypointer.Update(CurrentPosition);
  if (TrafficVehicleMotor* motor = Motor()) {
    const float speed = GetPathSpeed(VehicleTransform->Forward(), motor->Motion().AngularVelocity) / kKmh;
    motor->SetDesiredSpeed(std::min(speed, AllowedSpeed()));
  }
  if (IsMoving() && (ObserveTrafficObstacles(deltaTime) || LosesPatience(deltaTime))) {
    Simulation()->TryBeginTrafficManeuver();
  }
}

// --- manners. Speeds in m/s. ---

float TrafficCarDriverBrain::AllowedSpeed() const {
  return std::min({SpeedUpTo(_routing.StopLine), SpeedUpTo(_routing.HeldAt), SpeedForPerson(),
                   SpeedBehindLeader(), _routing.IsPassing ? kPassingSpeed : kUnlimited});
}

void TrafficCarDriverBrain::WaitBefore(Vec3 line) {
  auto ahead = [this](Vec3 place) { return Vec3::Dot(place - CurrentPosition, VehicleTransform->Forward()); };
  if (!_routing.StopLine || ahead(line) < ahead(*_routing.StopLine)) _routing.StopLine = line;
}

float TrafficCarDriverBrain::SpeedUpTo(const std::optional<Vec3>& line) const {
  if (!line) return kUnlimited;
  const Vec3 way = (*line - CurrentPosition).Flat();
  return Vec3::Dot(way, VehicleTransform->Forward()) > 0 ? StoppingSpeed(way.Length()) : 0;
}

// Who will not leave the road is edged out of the way in the end.
float TrafficCarDriverBrain::SpeedForPerson() const {
  const float speed = std::max(StoppingSpeed(_routing.Ahead.ToPerson - kPersonGap),
                               _routing.WaitedForPerson < kPersonPatience ? 0 : kNudging);
  return _routing.Ahead.IsBrushing ? std::min(speed, kNudging) : speed;
}

bool TrafficCarDriverBrain::WaitsForPerson() const { return _routing.Ahead.ToPerson <= kPersonGap; }

void TrafficCarDriverBrain::WaitForPerson(float deltaTime) {
  WarnPerson(deltaTime);
  const float before = _routing.WaitedForPerson;
  if (_routing.Ahead.ToPerson > 2 * kPersonGap) _routing.WaitedForPerson = 0;
  if (!WaitsForPerson()) return;
  const float waited = _routing.WaitedForPerson += deltaTime;
  if (waited > kPersonPatience / 2 && int(before / kHornEvery) < int(waited / kHornEvery)) Honk();
}

void TrafficCarDriverBrain::WarnPerson(float deltaTime) {
  _routing.HornRest = std::max(_routing.HornRest - deltaTime, 0.0f);
  if (_routing.Ahead.ToPerson == kUnlimited || _routing.HornRest > 0) return;
  const float speed = Motion().Speed(), room = std::max(_routing.Ahead.ToPerson - kPersonGap, 0.0f);
  if (speed < kAlarmSpeed || speed * speed < 2 * kAlarmBraking * room) return;
  _routing.HornRest = kHornEvery;
  Honk();
}

// A gliding car keeps its distance by itself.
float TrafficCarDriverBrain::SpeedBehindLeader() const {
  if (IsUsingTraffic() || !Queues()) return kUnlimited;
  const float his =
      std::max(Vec3::Dot(_routing.Ahead.Leader->Motion().Velocity, VehicleTransform->Forward()), 0.0f);
  const float free = _routing.Ahead.ToLeader - kLeaderGap - kHeadway * Motion().Speed();
  return StoppingSpeed(free + his * his / (2 * kGentleBraking));
}

// Whether the car ahead is under way, or will be soon. Only one that is in trouble is worth getting round.
bool TrafficCarDriverBrain::Queues() const {
  const TrafficCarDriverBrain* ahead = this;
  for (int place = 0; place < kLongestQueue; ++place) {
    ahead = ahead->_routing.Ahead.Leader.Get();
    if (!ahead || !ahead->OwnsVehicle()) return false;
    const bool isNew =
        ahead->_routing.Seated < kPullingAway && (!ahead->Motor() || !ahead->Motor()->HasDrivenInTraffic());
    if (isNew || ahead->IsUsingTraffic() || ahead->WaitsAtLine() || ahead->WaitsForPerson()) return true;
    if (!ahead->HasObstacleManeuver() && ahead->Motion().Speed() > kCrawl) return true;
  }
  return false;
}

// Where nothing moves he soon gives it up: a whole queue would blare for minutes.
void TrafficCarDriverBrain::Honk() {
  constexpr int kAtOnce = 3;
  constexpr float kThenEvery = 30;  // s
  if (_routing.Honks >= kAtOnce && _routing.Stood - _routing.HonkedAfter < kThenEvery) return;
  ++_routing.Honks;
  _routing.HonkedAfter = _routing.Stood;
  CarDriverBrain::Honk();
}

// Whoever keeps him waiting hears the horn, and in the end he pushes on.
bool TrafficCarDriverBrain::LosesPatience(float deltaTime) {
  const bool knowsWhy =
      WaitsAtLine() || WaitsForPerson() || (Queues() && _routing.Ahead.ToLeader < 2 * kLeaderGap);
  bool waits = !knowsWhy && Motor()->Observation().SpeedLimit < kCrawl && Motor()->Motion().Speed() < kCrawl;
  const float before = std::exchange(_routing.Waited, waits ? _routing.Waited + deltaTime : 0);
  if (int(before / kHornEvery) < int(_routing.Waited / kHornEvery)) Honk();
  if (_routing.Waited < kPatience) return false;
  _routing.Waited = 0;
  return true;
}

// --- driving ---

void TrafficCarDriverBrain::FollowProgress() {
  const VehicleTrafficProgress progress = _routing.Controller->TrafficProgress();
  Input.SetSteering(0);
  Input.SetAcceleration(0);
  Input.SetBraking(progress.Acceleration < -kBrakeLightsFrom);

  // Who waits must know where he will drive on behind the thing in his way.
  const float least = WaitsAtLine() ? kWaitingPathDistance : NextPathDistance;
  const bool nearsTheEnd = progress.RemainingDistance <= std::max(progress.Speed * NextPathTime, least);
  if (progress.Ready && nearsTheEnd && CanRequestPath()) {
    int version = _routing.Version;
    NextPathRequested(*this);
    if (!OwnsVehicle() || _routing.Version != version) return;
  }
  if (!progress.Arrived || std::exchange(_routing.DestinationNotified, true)) return;
  _isMoving = false;
  ReachedDestination(*this);
}

void TrafficCarDriverBrain::DrivePassive(float deltaTime) {
  ObservePhysicalMotion(deltaTime);
  DriveByHand(deltaTime);
  if (OwnsVehicle() && Motor())
    Motor()->SetObstacleManeuver(IsMoving() && (HasObstacleManeuver() || _routing.BacksOff > 0));
}

void TrafficCarDriverBrain::DriveByHand(float deltaTime) {
  if (_routing.BacksOff > 0) return Reverse(deltaTime);
  if (!IsMoving() && CanRequestPath()) NextPathRequested(*this);
  if (HasVehicle()) CarDriverBrain::Update(deltaTime);
  if (!HasVehicle()) return;
  // The line and the leader don't keep him from backing out.
  const float allowed =
      Input.GetAcceleration() < 0 && HasObstacleManeuver() ? SpeedForPerson() : AllowedSpeed();
  const bool isTooFast =
      allowed < kCrawl || Motion().Speed() > allowed + (allowed > kNudging ? kOverspeed : 0);
  if (!isTooFast && !RunsPlayerDown()) return;
  Input.SetAcceleration(0);
  Input.SetBraking(true);
}

void TrafficCarDriverBrain::BackOff() {
  constexpr float kNotAgainFor = 25;  // s
  if (_routing.BackedOff < kNotAgainFor || !SteeringBackwards()) return;
  if (IsUsingTraffic() && !Simulation()->TryBeginTrafficManeuver()) return;
  _routing.BacksOff = kBackingOff + kThenWaits;
  _routing.BackedOff = 0;
}

bool TrafficCarDriverBrain::HasBackedOff() const {
  return _routing.BacksOff > 0 && _routing.BacksOff < kThenWaits;
}

void TrafficCarDriverBrain::Reverse(float deltaTime) {
  constexpr float kSpeed = 2, kPedal = 0.4f;  // m/s
  _routing.BacksOff -= deltaTime;
  const std::optional<float> steering = SteeringBackwards();
  if (!steering) _routing.BacksOff = std::min(_routing.BacksOff, kThenWaits);
  const bool waits = _routing.BacksOff <= kThenWaits;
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

// Round an obstacle he will turn back along the road, to where the player may have got out of it.
bool TrafficCarDriverBrain::RunsPlayerDown() const {
  if (WouldRunHimDown(*VehicleRigidbody, VehicleRigidbody->Velocity().Flat().Normalized())) return true;
  const TrafficRoute* route = Motor() ? Motor()->Route() : nullptr;
  return route && Input.GetAcceleration() > 0 && (HasObstacleManeuver() || !KeepsToRoute()) &&
         WouldRunHimDown(*VehicleRigidbody, route->Evaluate(Motor()->Distance()).Forward.Flat().Normalized());
}

void TrafficCarDriverBrain::ObservePhysicalMotion(float deltaTime) {
  std::optional<StuckObservation>& stuck = _routing.Stuck;
  if (!Motor() || !Motor()->IsDrivingPhysically()) return stuck.reset();
  const Vec3 position = VehicleRigidbody->Position();
  if (!stuck) stuck = StuckObservation{position, 0, Vehicle->GetSpeed()};
  if ((stuck->Elapsed += deltaTime) < kStuckSample) return;
  Vec3 moved = position - stuck->Position;
  if (std::fabs(moved.y) < kBounce) moved.y = 0;
  stuck = StuckObservation{position, 0, moved.Length() * kKmh / stuck->Elapsed};
}

// --- what differs from any other driver while physics has the car ---

float TrafficCarDriverBrain::GetDesiredSpeed(float, float desiredSpeed) {
  if (IsIn(Mode::PassivePhysics) && Motor())
    Motor()->SetDesiredSpeed(std::min(desiredSpeed / kKmh, AllowedSpeed()));
  return desiredSpeed;
}

Vec3 TrafficCarDriverBrain::GetTargetPosition() {
  TrafficVehicleMotor* motor = IsIn(Mode::PassivePhysics) ? Motor() : nullptr;
  Vec3 onRoute;
  if (motor && !motor->RequiresObstacleDriving() &&
      motor->TryGetRecoveryTarget(CurrentPosition, _routing.Path, Waypointer.IsLooped(), onRoute)) {
    return onRoute;
  }
  return Waypointer.CurrentWaypoint();
}

bool TrafficCarDriverBrain::ShouldAvoidObstacle(engine::Collider& obstacle) {
  if (!Simulation()) return true;
  if (IsHeldBack() || (WaitsAtLine() && IsUsingTraffic())) return false;  // he stops before it anyway
  // The motor keeps its distance from the player and from a car that has a driver: they will soon move on.
  const VehicleSimulationController* other = VehiclePhysicsBridge::ResolveSimulation(&obstacle.GetNode());
  if (other && Queues() && other == _routing.Ahead.Leader->Simulation()) return false;
  bool movesOn = IsPlayerOnFoot(obstacle) || IsDriven(obstacle, other);
  bool queues = IsUsingTraffic() && Motor()->Yields() && _routing.Waited < kQueueTime && movesOn;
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

float TrafficCarDriverBrain::GetStuckSpeed(float) {
  if (!IsIn(Mode::PassivePhysics)) return Vehicle->GetSpeed();
  return _routing.Stuck && AllowedSpeed() > kNudging ? _routing.Stuck->Speed : Settings->minStuckSpeed;
}

// --- the next path ---

bool TrafficCarDriverBrain::CanRequestPath() const {
  return !Waypointer.IsLooped() && !BrakeOnReach && !_routing.Pending && _routing.RequestRetry <= 0;
}

bool TrafficCarDriverBrain::TryBeginNextPath(TrafficPathRequest& request) {
  request = {};
  if (!OwnsVehicle() || _routing.Pending || _routing.RequestRetry > 0) return false;
  request = {_routing.Session,
             _routing.Version,
             ++_routing.Request,
             {},
             VehicleTransform->Position(),
             VehicleTransform->Forward(),
             false};
  if (Simulation()) request.Token = Simulation()->CaptureToken();
  if (VehicleTrafficProgress progress;
      IsUsingTraffic() && (progress = _routing.Controller->TrafficProgress()).Ready) {
    request.Position = progress.Destination;
    request.Direction = progress.ExitDirection;
    request.ExtendTraffic = true;
  }
  _routing.Pending = request;
  return true;
}

bool TrafficCarDriverBrain::IsCurrent(const TrafficPathRequest& request) const {
  return OwnsVehicle() && _routing.Pending && request.Session == _routing.Session &&
         request.Version == _routing.Version && request.Request == _routing.Request &&
         (!Simulation() || Simulation()->IsCurrent(request.Token));
}

bool TrafficCarDriverBrain::TryAcceptNextPath(const TrafficPathRequest& request, const TrafficPath& path) {
  if (!IsCurrent(request)) return false;
  if (!IsDrivable(path)) {
    CancelPendingRequest();
    return false;
  }
  if (request.ExtendTraffic) {
    if (TryExtend(request, path)) return true;
    if (!IsCurrent(request)) return false;
    Simulation()->SetTrafficEligibility(false);
  }
  SetWaypoints(path, false, false);
  return true;
}

bool TrafficCarDriverBrain::TryExtend(const TrafficPathRequest& request, const TrafficPath& path) {
  TrafficPath merged;
  if (!_routing.Controller->TryExtendTraffic(path, Settings, request.Token, merged)) return false;
  Follow(merged);
  return true;
}

bool TrafficCarDriverBrain::CanTakeDetour() const {
  return OwnsVehicle() && Motor() && Motor()->Route() && (IsUsingTraffic() || IsIn(Mode::PassivePhysics));
}

bool TrafficCarDriverBrain::TryTakeDetour(const TrafficPath& path) {
  if (!CanTakeDetour() || !IsDrivable(path)) return false;
  if (!IsUsingTraffic()) {
    SetWaypoints(path, false, BrakeOnReach);
    return true;
  }
  if (!_routing.Controller->TryStartTraffic(path, Settings, Simulation()->CaptureToken(), false))
    return false;
  Follow(path);
  return true;
}

// The motor has it already.
void TrafficCarDriverBrain::Follow(const TrafficPath& path) {
  CarDriverBrain::SetWaypoints(path, false, BrakeOnReach);
  Waypointer.SetProgress(Motor()->Route()->FindNextPointIndex(Motor()->Distance()));
  _routing.Path = path;
  _routing.Pending.reset();
  _routing.DestinationNotified = false;
  ++_routing.Version;
}

void TrafficCarDriverBrain::RejectNextPath(const TrafficPathRequest& request) {
  if (IsCurrent(request)) CancelPendingRequest();
}

void TrafficCarDriverBrain::CancelPendingRequest() {
  _routing.Pending.reset();
  _routing.RequestRetry = PathRetryDelay;
}

}  // namespace vehicles
