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

bool IsDrivable(const TrafficPath& path) { return path && path->size() >= 2; }

bool IsPlayerOnFoot(const engine::Collider& collider) {
  return dynamic_cast<const engine::CharacterCapsule*>(&collider);
}

// Whether the player stands within the way that this car needs to stop. At a crawl it hurts nobody.
bool WouldRunHimDown(const engine::RigidBody& car) {
  constexpr float kHarmless = 1.5f, kBraking = 4, kNoseAndGap = 5;  // m/s, m/s², m
  const Vec3 velocity = car.Velocity().Flat();
  const float speed = velocity.Length();
  if (speed < kHarmless) return false;
  std::array<engine::Hit, 4> hits;
  int count = engine::ThePhysics().BoxCastAll(
      car.Position(), {kHalfLane + 0.3f, 1, 0.1f}, engine::Quat::LookRotation(velocity), velocity / speed,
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

bool TrafficCarDriverBrain::CanUseTraffic() const {
  return _routing.Controller && _routing.Controller->SupportsAmbientTraffic();
}

bool TrafficCarDriverBrain::OwnsVehicle() const {
  if (!HasVehicle() || _routing.Cancelled) return false;
  const VehicleSimulationController* simulation = Simulation();
  return !simulation || (simulation->Generation() == _routing.Generation && simulation->IsDrivenBy(&Input));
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
  _routing.RequestRetry = 0;
  WantTraffic();
  if (!IsMoving() && IsUsingTraffic()) Simulation()->SetTrafficEligibility(false);
}

// --- a frame. Each step may change the mode, so each asks for it anew. ---

void TrafficCarDriverBrain::Update(float deltaTime) {
  if (_routing.Cancelled) return;
  _routing.RequestRetry = std::max(_routing.RequestRetry - deltaTime, 0.0f);
  VehicleSimulationController* simulation = Simulation();
  if (!simulation) return DriveByHand(deltaTime);
  if (!KeepUpWith(*simulation)) return ClearDrivingInput();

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
    motor->SetDesiredSpeed(std::min(speed, SpeedForStopLine()));
  }
  if (IsMoving() && (ObserveTrafficObstacles(deltaTime) || LosesPatience(deltaTime))) {
    Simulation()->TryBeginTrafficManeuver();
  }
}

float TrafficCarDriverBrain::SpeedForStopLine() const {
  if (!_routing.StopLine) return kUnlimited;
  const Vec3 way = (*_routing.StopLine - CurrentPosition).Flat();
  return Vec3::Dot(way, VehicleTransform->Forward()) > 0 ? std::sqrt(2 * kGentleBraking * way.Length()) : 0;
}

// Whoever keeps him waiting hears the horn, and in the end he pushes on.
bool TrafficCarDriverBrain::LosesPatience(float deltaTime) {
  bool waits =
      !_routing.StopLine && Motor()->Observation().SpeedLimit < kCrawl && Motor()->Motion().Speed() < kCrawl;
  const float before = std::exchange(_routing.Waited, waits ? _routing.Waited + deltaTime : 0);
  if (int(before / kHornEvery) < int(_routing.Waited / kHornEvery)) Input.OnActivateHorn();
  if (_routing.Waited < kPatience) return false;
  _routing.Waited = 0;
  return true;
}

void TrafficCarDriverBrain::FollowProgress() {
  const VehicleTrafficProgress progress = _routing.Controller->TrafficProgress();
  Input.SetSteering(0);
  Input.SetAcceleration(0);
  Input.SetBraking(progress.Acceleration < -kBrakeLightsFrom);

  bool nearsTheEnd = progress.RemainingDistance <= std::max(progress.Speed * NextPathTime, NextPathDistance);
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
  if (OwnsVehicle() && Motor()) Motor()->SetObstacleManeuver(IsMoving() && HasObstacleManeuver());
}

void TrafficCarDriverBrain::DriveByHand(float deltaTime) {
  if (!IsMoving() && CanRequestPath()) NextPathRequested(*this);
  if (HasVehicle()) CarDriverBrain::Update(deltaTime);
  if (!HasVehicle() || !WouldRunHimDown(*VehicleRigidbody)) return;
  Input.SetAcceleration(0);
  Input.SetBraking(true);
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
  if (IsIn(Mode::PassivePhysics) && Motor()) Motor()->SetDesiredSpeed(desiredSpeed / kKmh);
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
  // The motor keeps its distance from the player and from a car that has a driver: they will soon move on.
  const VehicleSimulationController* other = VehiclePhysicsBridge::ResolveSimulation(&obstacle.GetNode());
  bool movesOn = IsPlayerOnFoot(obstacle) || (other && other->Driver() != VehicleDriverKind::None);
  bool queues = IsUsingTraffic() && Motor()->Yields() && _routing.Waited < kQueueTime && movesOn;
  return !queues && Simulation()->ShouldAvoidObstacle(&obstacle) && IsInHisWay(obstacle);
}

// The cone ahead also takes in the cars at the kerb, and he would swerve round every one of them.
bool TrafficCarDriverBrain::IsInHisWay(const engine::Collider& obstacle) const {
  const TrafficBodyBounds box = TrafficBodyBounds::FromCollider(obstacle);
  Vec3 onHisWay = CurrentPosition, right = VehicleTransform->Right();
  if (IsUsingTraffic()) {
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
  return _routing.Stuck ? _routing.Stuck->Speed : Settings->minStuckSpeed;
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
  CarDriverBrain::SetWaypoints(merged, false, BrakeOnReach);
  Waypointer.SetProgress(Motor()->Route()->FindNextPointIndex(Motor()->Distance()));
  _routing.Path = merged;
  _routing.Pending.reset();
  _routing.DestinationNotified = false;
  ++_routing.Version;
  return true;
}

void TrafficCarDriverBrain::RejectNextPath(const TrafficPathRequest& request) {
  if (IsCurrent(request)) CancelPendingRequest();
}

void TrafficCarDriverBrain::CancelPendingRequest() {
  _routing.Pending.reset();
  _routing.RequestRetry = PathRetryDelay;
}

}  // namespace vehicles
