/*
 * Drives a car along its path while the car changes between traffic simulation, passive physics
 * and driving by hand. Update first checks that the car is still his, then tries to get it into
 * traffic, and at last drives it in the way its mode asks for. New paths come by request:
 * TryBeginNextPath opens one, and accepting, refusing or cancelling closes it. Counters for
 * session, version and request make late answers fail. Once the car is lost, Cancelled stops him
 * until he enters one again.
 */
#include "game/vehicles/features/ai/traffic_car_driver_brain.h"

#include <algorithm>

#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/vehicles/features/driving/driver_settings.h"
#include "game/vehicles/physics/simulation/vehicle_simulation_controller.h"
#include "game/vehicles/physics/traffic/traffic_vehicle_motor.h"

namespace vehicles {

using engine::Vec3;
using Mode = VehicleSimulationMode;

namespace {

constexpr float kKmh = 3.6f;                // in one m/s
constexpr float kStartRetry = 0.25f;        // s between attempts to get into traffic
constexpr float kStuckSample = 0.5f;        // s
constexpr float kBounce = 1;                // m up or down that are no progress
constexpr float kBrakeLightsFrom = 0.1f;    // m/s²
constexpr float kWaitingPathDistance = 60;  // m

// A path needs two points to have a direction.
bool IsDrivable(const TrafficPath& path) { return path && path->size() >= 2; }

}  // namespace

TrafficCarDriverBrain::TrafficCarDriverBrain(const DriverSettings* settings) : CarDriverBrain(settings) {
  Input.UsesTrafficSimulation = true;
}

// Null without a traffic controller, and then he drives by hand.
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
  // Under physics he still keeps to it while within 2 m, seen from above, of the route point at
  // the motor's distance.
  return motor && motor->Route() && !motor->RequiresObstacleDriving() &&
         (motor->Route()->PositionAt(motor->Distance()) - CurrentPosition).Flat().Length() < kOnRoute;
}

bool TrafficCarDriverBrain::CanUseTraffic() const {
  return _routing.Controller && _routing.Controller->SupportsAmbientTraffic();
}

bool TrafficCarDriverBrain::OwnsVehicle() const {
  if (!HasVehicle() || _routing.Cancelled) return false;
  const VehicleSimulationController* simulation = Simulation();
  // A car without simulation is his while he sits in it. Otherwise its generation must be that of
  // his entry, and his own input must still drive it.
  return !simulation || (simulation->Generation() == _routing.Generation && simulation->IsDrivenBy(&Input));
}

VehicleMotionState TrafficCarDriverBrain::Motion() const {
  if (Simulation()) return Simulation()->CaptureMotion();
  return {VehicleGroundContact::Unknown, VehicleRigidbody->Position(), VehicleRigidbody->Rotation(),
          VehicleRigidbody->Velocity()};
}

void TrafficCarDriverBrain::WantTraffic() {
  _routing.Preparing = IsDrivable(_routing.Path) && CanUseTraffic();
  // Until the first attempt to start, this makes Update brake the car rather than drive it by
  // hand.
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
  // The base must seat him before any state is reset, so a refused entry leaves the routing as it
  // was.
  if (HasVehicle() || !CarDriverBrain::EnterVehicle(enterable)) return false;
  _routing.Cancelled = false;
  _manners.Seated = _manners.Stood = _manners.BacksOff = 0;
  _routing.Stuck.reset();
  // Requests from an earlier seat fail from now on.
  ++_routing.Session;
  // Simulation() goes through the controller, so this comes before the generation and mode are
  // read.
  _routing.Controller = Vehicle->GetController<IVehicleTrafficController>();
  _routing.Generation = Simulation() ? Simulation()->Generation() : 0;
  _routing.PreviousMode = Simulation() ? Simulation()->Mode() : Mode::DravoDriving;
  // A path may have been set before he got in.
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
  _manners.StopLine.reset();
  _manners.HeldAt.reset();
  _manners.Ahead = {};
  _routing.Preparing = false;
  _routing.Cancelled = true;
  // The car is left with its brake on.
  ClearDrivingInput();
  CarDriverBrain::OnExitVehicle();
}

void TrafficCarDriverBrain::SetWaypoints(TrafficPath positions, bool looped, bool brakeOnReach) {
  CarDriverBrain::SetWaypoints(positions, looped, brakeOnReach);
  // Moved after the base has had its copy, as positions is empty from here on.
  _routing.Path = std::move(positions);
  ++_routing.Version;
  _routing.Pending.reset();
  _routing.DestinationNotified = false;
  _routing.RequestRetry = _manners.BacksOff = 0;
  WantTraffic();
  // With no way to go, the car must not stay in traffic on its old route.
  if (!IsMoving() && IsUsingTraffic()) Simulation()->SetTrafficEligibility(false);
}

// --- a frame. Each step may change the mode, so each asks for it anew. ---

void TrafficCarDriverBrain::Update(float deltaTime) {
  if (_routing.Cancelled) return;
  MeasureWaiting(deltaTime);
  _routing.RequestRetry = std::max(_routing.RequestRetry - deltaTime, 0.0f);
  VehicleSimulationController* simulation = Simulation();
  if (!simulation) return DriveByHand(deltaTime);
  if (!KeepUpWith(*simulation)) return ClearDrivingInput();

  WaitForPerson(deltaTime);
  // Recovery comes before preparing because it may set or clear Preparing; the motor is guided
  // after both, as traffic may have begun just now.
  if (IsIn(Mode::PassivePhysics) && IsMoving() && CanUseTraffic()) TryToRecover(*simulation);
  if (_routing.Preparing) PrepareTraffic(deltaTime);
  if (IsIn(Mode::Traffic)) GuideMotor(deltaTime);
  // The steps above can cost him the car, and then he must not touch its input.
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
  // The simulation has moved on since the request was made, so its answer could no longer be
  // taken.
  if (_routing.Pending && !simulation.IsCurrent(_routing.Pending->Token)) CancelPendingRequest();
  // The exchange stores the new mode and compares the old one with it, so a change is noticed
  // once.
  bool modeChanged = std::exchange(_routing.PreviousMode, simulation.Mode()) != simulation.Mode();
  if (modeChanged && IsIn(Mode::DravoDriving) && IsMoving()) WantTraffic();

  bool isHeld = IsIn(Mode::PassivePhysics) && simulation.PhysicsInteractionCount() > 0;
  // While the car is being placed or held he gives no orders, and time spent so must not count as
  // being stuck.
  if (!simulation.IsBeingPlaced() && !isHeld) return true;
  _routing.Stuck.reset();
  if (simulation.IsBeingPlaced() && simulation.UsesTrafficSimulation() && IsMoving())
    _routing.Preparing = true;
  return false;
}

void TrafficCarDriverBrain::TryToRecover(VehicleSimulationController& simulation) {
  if (_routing.Controller->TryRecoverTraffic(_routing.Path, simulation.CaptureToken())) {
    // Traffic has the car back on its route, so no start is needed.
    _routing.Preparing = _routing.WaitingForSupport = false;
  } else if (simulation.UsesTrafficSimulation() &&
             (!simulation.IsTrafficEligible() || !Motor() || !Motor()->Route())) {
    // With no route to return to, PrepareTraffic must start the path from the beginning.
    _routing.Preparing = true;
  }
}

bool TrafficCarDriverBrain::TryStartTraffic() {
  // Cleared even if the start fails, so that the car is not held on its brake for good.
  _routing.WaitingForSupport = false;
  return _routing.Controller->TryStartTraffic(_routing.Path, Settings, Simulation()->CaptureToken(),
                                              Waypointer.IsLooped());
}

void TrafficCarDriverBrain::PrepareTraffic(float deltaTime) {
  const bool canPrepare = _routing.Controller->CanPrepareTraffic();
  if (IsIn(Mode::PassivePhysics)) {
    // The time runs on below 0 while preparing is impossible, so the attempt comes in the first
    // frame that allows it. After a failure the next one waits 0.25 s.
    if ((_routing.PrepareTime -= deltaTime) > 0 || !canPrepare) return;
    _routing.PrepareTime = kStartRetry;
    if (TryStartTraffic()) _routing.Preparing = false;
  } else if (canPrepare) {
    // Outside passive physics there is one attempt. If it fails in traffic, the motor would go on
    // along the old route, so the car is taken out.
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
    // The path's speed is in km/h and the motor's in m/s: 54 becomes 15.
    const float speed = GetPathSpeed(VehicleTransform->Forward(), motor->Motion().AngularVelocity) / kKmh;
    motor->SetDesiredSpeed(std::min(speed, AllowedSpeed()));
  }
  if (IsMoving() && (ObserveTrafficObstacles(deltaTime) || LosesPatience(deltaTime))) {
    Simulation()->TryBeginTrafficManeuver();
  }
}

// --- driving ---

void TrafficCarDriverBrain::FollowProgress() {
  const VehicleTrafficProgress progress = _routing.Controller->TrafficProgress();
  Input.SetSteering(0);
  Input.SetAcceleration(0);
  // The motor moves the car here, so the brake just mirrors its slowing: -0.5 m/s² sets it, -0.05
  // does not.
  Input.SetBraking(progress.Acceleration < -kBrakeLightsFrom);

  // Who waits must know where he will drive on behind the thing in his way.
  const float least = WaitsAtLine() ? kWaitingPathDistance : NextPathDistance;
  // Asked for ahead of time, so that the route can be extended before it ends. At a standstill the
  // speed gives 0 and the least distance decides.
  const bool nearsTheEnd = progress.RemainingDistance <= std::max(progress.Speed * NextPathTime, least);
  if (progress.Ready && nearsTheEnd && CanRequestPath()) {
    int version = _routing.Version;
    NextPathRequested(*this);
    // The listener may have set a path or emptied the seat, and then the progress read above is
    // out of date.
    if (!OwnsVehicle() || _routing.Version != version) return;
  }
  // The exchange is reached on arrival alone, and lets one notice through for each path.
  if (!progress.Arrived || std::exchange(_routing.DestinationNotified, true)) return;
  // Set before the call, so that a path given by the listener is not marked as ended.
  _isMoving = false;
  ReachedDestination(*this);
}

void TrafficCarDriverBrain::DrivePassive(float deltaTime) {
  // Measured first, as the driving below asks GetStuckSpeed for the result.
  ObservePhysicalMotion(deltaTime);
  DriveByHand(deltaTime);
  if (OwnsVehicle() && Motor())
    Motor()->SetObstacleManeuver(IsMoving() && (HasObstacleManeuver() || _manners.BacksOff > 0));
}

void TrafficCarDriverBrain::DriveByHand(float deltaTime) {
  // Backing off takes the place of all other driving.
  if (_manners.BacksOff > 0) return Reverse(deltaTime);
  if (!IsMoving() && CanRequestPath()) NextPathRequested(*this);
  if (HasVehicle()) CarDriverBrain::Update(deltaTime);
  // The base has set the throttle by now, so the brake has the last word. The listener or the base
  // may have emptied the seat.
  if (!HasVehicle() || (!IsTooFast() && !RunsPlayerDown())) return;
  Input.SetAcceleration(0);
  Input.SetBraking(true);
}

void TrafficCarDriverBrain::ObservePhysicalMotion(float deltaTime) {
  std::optional<StuckObservation>& stuck = _routing.Stuck;
  if (!Motor() || !Motor()->IsDrivingPhysically()) return stuck.reset();
  const Vec3 position = VehicleRigidbody->Position();
  // The first sample starts with the car's own speed, so he is not judged stuck before anything is
  // measured.
  if (!stuck) stuck = StuckObservation{position, 0, Vehicle->GetSpeed()};
  if ((stuck->Elapsed += deltaTime) < kStuckSample) return;
  Vec3 moved = position - stuck->Position;
  if (std::fabs(moved.y) < kBounce) moved.y = 0;
  // Speed by distance gained, not by turning wheels: 0.5 m in 0.5 s is 3.6 km/h. Hops below 1 m
  // were left out above.
  stuck = StuckObservation{position, 0, moved.Length() * kKmh / stuck->Elapsed};
}

// --- what differs from any other driver while physics has the car ---

float TrafficCarDriverBrain::GetDesiredSpeed(float, float desiredSpeed) {
  // Under physics the motor is told the speed as well, in m/s, while the caller gets its km/h back
  // unchanged.
  if (IsIn(Mode::PassivePhysics) && Motor())
    Motor()->SetDesiredSpeed(std::min(desiredSpeed / kKmh, AllowedSpeed()));
  return desiredSpeed;
}

Vec3 TrafficCarDriverBrain::GetTargetPosition() {
  TrafficVehicleMotor* motor = IsIn(Mode::PassivePhysics) ? Motor() : nullptr;
  Vec3 onRoute;
  if (motor && !motor->RequiresObstacleDriving() &&
      motor->TryGetRecoveryTarget(CurrentPosition, _routing.Path, Waypointer.IsLooped(), onRoute)) {
    // Pushed off his route, he aims for a point on it rather than the next waypoint.
    return onRoute;
  }
  return Waypointer.CurrentWaypoint();
}

float TrafficCarDriverBrain::GetStuckSpeed(float) {
  if (!IsIn(Mode::PassivePhysics)) return Vehicle->GetSpeed();
  // Held up or not yet measured, he reports the threshold itself, so that waiting does not look
  // like being stuck.
  return _routing.Stuck && !IsHeldUp() ? _routing.Stuck->Speed : Settings->minStuckSpeed;
}

// --- the next path ---

bool TrafficCarDriverBrain::CanRequestPath() const {
  // A loop has no end and BrakeOnReach means to stop there, so neither needs another path.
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
    // In traffic the next path begins where the present one ends, so that the two can be joined;
    // otherwise it begins at the car.
    request.Position = progress.Destination;
    request.Direction = progress.ExitDirection;
    request.ExtendTraffic = true;
  }
  _routing.Pending = request;
  return true;
}

bool TrafficCarDriverBrain::IsCurrent(const TrafficPathRequest& request) const {
  // If a request was made at version 4 and SetWaypoints has since raised it to 5, the answer is
  // refused.
  return OwnsVehicle() && _routing.Pending && request.Session == _routing.Session &&
         request.Version == _routing.Version && request.Request == _routing.Request &&
         (!Simulation() || Simulation()->IsCurrent(request.Token));
}

bool TrafficCarDriverBrain::TryAcceptNextPath(const TrafficPathRequest& request, const TrafficPath& path) {
  if (!IsCurrent(request)) return false;
  if (!IsDrivable(path)) {
    // A useless path counts as a refusal, and the next request waits for PathRetryDelay.
    CancelPendingRequest();
    return false;
  }
  if (request.ExtendTraffic) {
    if (TryExtend(request, path)) return true;
    // The failed attempt may itself have changed the car's state. If the request still holds, the
    // new path replaces the old one instead of extending it.
    if (!IsCurrent(request)) return false;
    Simulation()->SetTrafficEligibility(false);
  }
  SetWaypoints(path, false, false);
  return true;
}

bool TrafficCarDriverBrain::TryExtend(const TrafficPathRequest& request, const TrafficPath& path) {
  TrafficPath merged;
  if (!_routing.Controller->TryExtendTraffic(path, Settings, request.Token, merged)) return false;
  // The controller's merged path is followed, not the added piece alone.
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
  // If the controller refuses, the old path, its version and any pending request stay as they are.
  if (!_routing.Controller->TryStartTraffic(path, Settings, Simulation()->CaptureToken(), false))
    return false;
  Follow(path);
  return true;
}

// The motor has it already.
void TrafficCarDriverBrain::Follow(const TrafficPath& path) {
  // The base's version is called, because his own would ask for traffic again and restart the
  // motor.
  CarDriverBrain::SetWaypoints(path, false, BrakeOnReach);
  // The path may begin behind the car, so the waypointer skips to the point after the motor's
  // distance.
  Waypointer.SetProgress(Motor()->Route()->FindNextPointIndex(Motor()->Distance()));
  _routing.Path = path;
  _routing.Pending.reset();
  _routing.DestinationNotified = false;
  ++_routing.Version;
}

void TrafficCarDriverBrain::RejectNextPath(const TrafficPathRequest& request) {
  // A late refusal must not cancel the request that replaced it.
  if (IsCurrent(request)) CancelPendingRequest();
}

void TrafficCarDriverBrain::CancelPendingRequest() {
  _routing.Pending.reset();
  _routing.RequestRetry = PathRetryDelay;
}

}  // namespace vehicles
