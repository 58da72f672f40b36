/*
 * Keeps one car in one of four modes and sees that the body, the backend and the traffic motor
 * agree with it. Other code either queues a request, which is checked on arrival and again when
 * applied, or calls a method for a driver, a placement or an impact that switches directly. Both
 * ways end in ChangeMode, the only writer of the mode, which raises its event last. Handlers may
 * call back in, so methods that switch and then report success compare the state afresh. FixedStep
 * runs the timed part: sweeping after an impact, the waiting request, coasting, then the traffic
 * motor.
 */
#include "game/vehicles/physics/simulation/vehicle_simulation_controller.h"

#include <algorithm>
#include <utility>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "game/vehicles/physics/simulation/vehicle_physics_bridge.h"
#include "game/vehicles/physics/traffic_observation_provider.h"

namespace vehicles {

using enum VehicleSimulationMode;
using Reason = VehicleModeRequestReason;

// The body's own sweeping setting is read here, before impacts start to switch it on and off, so
// that driving can bring it back.
VehicleSimulationController::VehicleSimulationController(engine::RigidBody& body,
                                                         IVehicleSimulationBackend& backend,
                                                         TrafficObservationProvider* observationProvider)
    : ObservationProvider(observationProvider),
      _body(body),
      _backend(backend),
      _drivingCollisionMode(body.IsContinuous()) {}

// A placement leaves DravoDriving as the mode while the wheels are off, so the mode alone is not
// enough to accept input.
bool VehicleSimulationController::AcceptsDravoInput() const {
  return IsActive() && IsAlive() && !IsBeingPlaced() && _mode == DravoDriving;
}

bool VehicleSimulationController::CanReceiveImpacts() const {
  return IsActive() && !IsBeingPlaced() && _mode != Inactive;
}

// A second BeginPlacement raises the placement revision and so makes the first token stale, even
// within the same life.
bool VehicleSimulationController::IsCurrent(VehiclePlacementToken token) const {
  return IsActive() && IsBeingPlaced() &&
         token == VehiclePlacementToken{Generation(), _context.PlacementRevision};
}

void VehicleSimulationController::Invalidate() {
  ++_context.Revision;
  _pending = {};
}

// Both limits must hold: 1 m/s of travel and 0.5 rad/s of spin, compared as squares. A car
// spinning on the spot is not parked.
bool VehicleSimulationController::CanPark(const engine::RigidBody& body) {
  return body.Velocity().SqrLength() <= ParkingSpeedSquared &&
         body.AngularVelocity().SqrLength() <= ParkingAngularSpeedSquared;
}

// --- lives and drivers ---------------------------------------------------------------------------------------

void VehicleSimulationController::BeginLife(bool active) {
  // Suspend comes through here too, so the generation rises at both ends of a life and tokens go
  // stale as soon as it is over. The interaction counter is kept on purpose, so an old id is not
  // handed out again.
  Invalidate();
  _context.Active = active;
  _context.PlacementInProgress = false;
  ++_context.Generation;
  _context.Driver = VehicleDriverKind::None;
  _context.DriverOwner = nullptr;
  _context.TrafficEligible = _context.TrafficDriver = _context.Precise = false;
  _context.Interactions.clear();
}

void VehicleSimulationController::Resume(bool alive, VehicleSimulationMode initialMode) {
  BeginLife(true);
  IsCoasting = false;
  _context.Alive = alive;
  _context.LastImpactTime = _context.LastExternalForceTime = kNever;
  _context.LastContactImpulse = {};
  _context.FallbackContactCount = 0;
  // A wreck cannot drive, so it rolls instead. Traffic becomes Inactive on the next line, since a
  // new life has neither a driver nor eligibility yet.
  if (initialMode == DravoDriving && !alive) initialMode = PassivePhysics;
  if (initialMode != DravoDriving && initialMode != PassivePhysics) initialMode = Inactive;
  ChangeMode(initialMode, {.traffic = true});
}

void VehicleSimulationController::Suspend() {
  BeginLife(false);
  ChangeMode(Inactive, {.traffic = true});
}

bool VehicleSimulationController::SetDriver(VehicleDriverKind driver, const IVehicleInput* owner,
                                            bool trafficDriver) {
  // The owner must be given exactly when somebody comes: None with an owner is refused, and so is
  // a driver without one.
  bool comes = driver == VehicleDriverKind::AI || driver == VehicleDriverKind::Player;
  if (!comes && driver != VehicleDriverKind::None) return false;
  if (!IsActive() || comes != (owner != nullptr) || (comes && !IsAlive())) return false;
  if (driver == _context.Driver && owner == _context.DriverOwner) return true;

  // Kept because a ModeChanged handler may suspend the car or seat somebody else; the result then
  // has to be false.
  int generation = Generation();
  // Eligibility goes with the driver who leaves. Eligibility given to an empty car survives its
  // first driver's arrival.
  if (HasDriver()) _context.TrafficEligible = false;
  Invalidate();
  _context.DriverOwner = owner;
  _context.Driver = driver;
  _context.TrafficDriver = driver == VehicleDriverKind::AI && trafficDriver;
  if (comes) {
    IsCoasting = false;
    ChangeMode(PreferredDrivingMode());
  } else {
    // Left at 5 m/s, the car has 25 against a limit of 1, so it keeps its wheels and coasts until
    // FixedStep finds it slow. Left at 0.8 m/s without much spin, it has 0.64 and goes to
    // PassivePhysics at once.
    IsCoasting = _mode == DravoDriving && !IsBeingPlaced() && !CanPark(_body);
    if (!IsCoasting && (_mode == Traffic || _mode == DravoDriving)) ChangeMode(PassivePhysics);
  }
  return IsActive() && Generation() == generation && _context.Driver == driver &&
         _context.DriverOwner == owner;
}

void VehicleSimulationController::SetAlive(bool alive) {
  if (alive == IsAlive()) return;
  Invalidate();
  _context.Alive = alive;
  if (!IsActive() || _mode == Inactive) return;
  if (!alive) {
    ChangeMode(PassivePhysics);
  } else if (HasDriver() && !_context.TrafficDriver) {
    ChangeMode(DravoDriving);
  } else {
    // A revived car that is empty or has a traffic driver stays in its mode; leaving it is up to a
    // later request.
    _backend.SetAssistsEnabled(_mode == DravoDriving);
  }
}

void VehicleSimulationController::SetPrecisePhysics(bool precise) {
  _context.Precise = precise;
  if (IsActive() && _mode == DravoDriving && !IsBeingPlaced()) _backend.SetPrecisePhysics(precise);
}

void VehicleSimulationController::RegisterTrafficMotor(IVehicleTrafficMotor* motor) {
  if (motor == _traffic) return;
  Invalidate();
  // Must come before the motor is replaced: leaving Traffic reads the motion from the old motor
  // and deactivates it.
  if (_mode == Traffic) ChangeMode(PassivePhysics);
  _traffic = motor;
}

void VehicleSimulationController::FixedStep(float deltaTime) {
  // With steps of 0.02 s the 0.25 s last 13 steps: after 12 of them 0.01 s is left. ConfigureBody
  // clears the countdown on leaving PassivePhysics, so its end does not touch the sweeping of a
  // driven car.
  if (deltaTime > 0 && _context.ImpactCcdRemaining > 0) {
    _context.ImpactCcdRemaining -= deltaTime;
    if (_context.ImpactCcdRemaining <= 0) _body.SetContinuous(false);
  }
  ApplyPendingMode();
  if (IsCoasting && !IsBeingPlaced() && CanPark(_body)) ChangeMode(PassivePhysics);
  if (_mode != Traffic || IsBeingPlaced()) return;
  if (_traffic->IsReady()) {
    if (deltaTime > 0) _traffic->FixedStep(deltaTime);
    // The motor's step may itself end the route or change the mode, so both are asked again. A car
    // whose route is gone falls through to physics.
    if (_mode != Traffic || _traffic->IsReady()) return;
  }
  ChangeMode(PassivePhysics);
}

// --- requests ------------------------------------------------------------------------------------------------

bool VehicleSimulationController::RequestMode(VehicleSimulationMode mode, Reason reason,
                                              VehicleSimulationToken token) {
  if (!IsCurrent(token) || !CanApply(mode, reason)) return false;
  // An equal reason replaces the waiting request. A waiting Impact refuses Parking, while a
  // waiting Parking gives way to Impact.
  if (_pending.HasValue && _pending.Reason > reason) return false;
  _pending = {true, mode, reason, token};
  return true;
}

bool VehicleSimulationController::ApplyPendingMode() {
  if (!_pending.HasValue) return false;
  // Taken out before the checks, so a request that fails now is dropped and not tried again at the
  // next step.
  PendingRequest request = std::exchange(_pending, {});
  // Checked a second time because speed and route readiness can change without moving the
  // revision.
  if (!IsCurrent(request.Token) || !CanApply(request.Mode, request.Reason)) return false;
  if (request.Reason == Reason::Impact) {
    Invalidate();
    // Before ChangeMode, since ConfigureBody sweeps a passive body only while this countdown is
    // above zero.
    BeginImpactCcd();
  }
  ChangeMode(request.Mode);
  return IsActive() && Generation() == request.Token.Generation && _mode == request.Mode;
}

bool VehicleSimulationController::TrySetMode(VehicleSimulationMode mode, Reason reason) {
  // If a request of a higher reason is waiting, this fails and leaves that one for the next step.
  return RequestMode(mode, reason, CaptureToken()) && ApplyPendingMode();
}

bool VehicleSimulationController::CanGlide() const {
  return !IsBeingPlaced() && _context.Driver == VehicleDriverKind::AI && _context.TrafficEligible &&
         _traffic && _traffic->IsReady();
}

bool VehicleSimulationController::CanApply(VehicleSimulationMode mode, Reason reason) const {
  if (!IsActive()) return false;
  switch (mode) {
    case Inactive:
      return reason == Reason::Deactivation && !HasDriver();
    case Traffic:
      return CanGlide() && IsAlive() && _context.Interactions.empty() &&
             (reason == Reason::Recovery || reason == Reason::Driver);
    case PassivePhysics:
      // A coasting car is refused until it is slow enough, so parking does not take its wheels
      // away at speed.
      if (reason == Reason::Parking) return !HasDriver() && (!IsCoasting || CanPark(_body));
      if (reason == Reason::Impact) {
        // A driven car leaves its driver's control on impact only if an eligible AI drives it; a
        // player keeps the wheels.
        return !HasDriver() || (_context.Driver == VehicleDriverKind::AI && _context.TrafficEligible);
      }
      return reason == Reason::Destroyed && !IsAlive();
    case DravoDriving:
      return IsAlive() && PreferredDrivingMode() == DravoDriving &&
             (reason == Reason::Activation || reason == Reason::Driver);
  }
  return false;
}

VehicleSimulationMode VehicleSimulationController::PreferredDrivingMode() const {
  // A grabbed car stays in physics when an AI gets in, but a player may drive it off.
  bool isHeld = !_context.Interactions.empty() && _mode == PassivePhysics;
  if (isHeld && _context.Driver != VehicleDriverKind::Player) return PassivePhysics;
  if (CanGlide()) return Traffic;
  // A traffic driver without a usable route waits in PassivePhysics; any other driver gets the
  // wheels.
  return _context.Driver == VehicleDriverKind::AI && _context.TrafficDriver ? PassivePhysics : DravoDriving;
}

// --- traffic -------------------------------------------------------------------------------------------------

void VehicleSimulationController::SetTrafficEligibility(bool eligible) {
  if (eligible == _context.TrafficEligible) return;
  Invalidate();
  _context.TrafficEligible = eligible;
  // Only losing eligibility changes the mode. Gaining it just allows Traffic, which must still be
  // asked for.
  if (!eligible && _mode == Traffic) ChangeMode(HasDriver() ? PreferredDrivingMode() : PassivePhysics);
}

bool VehicleSimulationController::CanUpdateTrafficRoute(VehicleSimulationToken token) const {
  return IsCurrent(token) && IsActive() && IsAlive() && _context.Driver == VehicleDriverKind::AI &&
         !IsBeingPlaced() && _context.Interactions.empty() &&
         (!_pending.HasValue || _pending.Reason < Reason::Impact);
}

bool VehicleSimulationController::TryCommitTrafficRoute(VehicleSimulationToken token) {
  if (!CanUpdateTrafficRoute(token)) return false;
  // This spends the token, so two routes planned from the same state cannot both be committed.
  Invalidate();
  return true;
}

bool VehicleSimulationController::TryBeginTrafficManeuver() {
  if (_mode != Traffic || !CanUpdateTrafficRoute(CaptureToken())) return false;
  int generation = Generation();
  const IVehicleInput* owner = _context.DriverOwner;
  // Eligibility is left alone, so the driver can ask for Traffic again once past the obstacle.
  Invalidate();
  ChangeMode(PassivePhysics);
  return Generation() == generation && IsDrivenBy(owner) && _mode == PassivePhysics;
}

bool VehicleSimulationController::ShouldAvoidObstacle(engine::Collider* collider) const {
  if (!_context.TrafficDriver) return true;
  VehiclePhysicsTarget target = VehiclePhysicsBridge::Capture(collider);
  const VehicleSimulationController* other = target.Simulation.Get();
  if (other == this || IgnoresLightContact(target.Body.Get(), other)) return false;
  // Only two cars that both glide can settle it between their motors; anything else that is not
  // too light is an obstacle.
  if (!other || _mode != Traffic || other->_mode != Traffic || !other->_context.TrafficDriver) return true;
  return _traffic->ShouldAvoidVehicle(*other->_traffic);
}

VehicleMotionState VehicleSimulationController::CaptureMotion() const {
  // In traffic the body is kinematic, so the motor is the one that knows the speed.
  if (_mode == Traffic) return _traffic->Motion();
  VehicleGroundContact contact = VehicleGroundContact::Unknown;
  if (_mode == DravoDriving) {
    contact = _backend.IsGrounded() ? VehicleGroundContact::Grounded : VehicleGroundContact::Airborne;
  }
  return {contact, _body.Position(), _body.Rotation(), _body.Velocity(), _body.AngularVelocity()};
}

// --- placement -----------------------------------------------------------------------------------------------

VehiclePlacementToken VehicleSimulationController::BeginPlacement() {
  if (!IsActive()) return {};
  Invalidate();
  _context.PlacementInProgress = true;
  _context.TrafficEligible = false;
  VehiclePlacementToken token{Generation(), ++_context.PlacementRevision};
  // Usually the mode stays the same and the call is made for its side effects: with the placement
  // flag already set, it freezes the body and turns collisions off.
  ChangeMode(_mode == Traffic ? PassivePhysics : _mode, {.traffic = true, .motion = true});
  return token;
}

bool VehicleSimulationController::EndPlacement(VehiclePlacementToken token) {
  if (!IsCurrent(token)) return false;
  _context.PlacementInProgress = false;
  VehicleSimulationMode mode = _mode;
  // Eligibility was lost at BeginPlacement, so a traffic driver waits in physics until it is given
  // again. An empty car keeps its mode.
  if (mode != Inactive && IsAlive() && HasDriver())
    mode = _context.TrafficDriver ? PassivePhysics : DravoDriving;
  ChangeMode(mode, {.motion = true});
  return token == VehiclePlacementToken{Generation(), _context.PlacementRevision} && !IsBeingPlaced();
}

// --- impacts -------------------------------------------------------------------------------------------------

bool VehicleSimulationController::PrepareImpact(bool externalForce) {
  if (!CanReceiveImpacts()) return false;
  int generation = Generation();
  _context.LastImpactTime = engine::TheClock().Time();
  if (externalForce) _context.LastExternalForceTime = _context.LastImpactTime;
  Invalidate();
  // Before the switch below, which would otherwise leave the body unswept. A car in DravoDriving
  // keeps its own setting.
  if (_mode == Traffic || _mode == PassivePhysics) BeginImpactCcd();
  if (_mode == Traffic) ChangeMode(PassivePhysics);
  return Generation() == generation && CanReceiveImpacts();
}

void VehicleSimulationController::BeginImpactCcd() {
  _context.ImpactCcdRemaining = ImpactCcdDuration;
  // From Traffic only the countdown starts here; ConfigureBody turns sweeping on once the body is
  // dynamic.
  if (_mode == PassivePhysics) _body.SetContinuous(true);
}

VehiclePhysicsInteraction VehicleSimulationController::BeginPhysicsInteraction() {
  if (!PrepareImpact(false)) return {};
  // Added after PrepareImpact has taken the car out of traffic. While the list is not empty,
  // CanApply refuses Traffic.
  _context.Interactions.push_back(++_context.NextInteraction);
  return {this, Generation(), _context.NextInteraction};
}

bool VehicleSimulationController::IsCurrentInteraction(int generation, int id) const {
  return IsActive() && generation == Generation() && std::ranges::count(_context.Interactions, id) > 0;
}

void VehicleSimulationController::EndPhysicsInteraction(int generation, int id) {
  // The id is erased below, so ending the same interaction twice does nothing the second time.
  if (!IsCurrentInteraction(generation, id)) return;
  std::erase(_context.Interactions, id);
  _context.LastImpactTime = _context.LastExternalForceTime = engine::TheClock().Time();
  Invalidate();
}

bool VehicleSimulationController::IgnoresLightContact(engine::RigidBody* body,
                                                      const VehicleSimulationController* other) const {
  bool isTraffic = _mode == Traffic || (_mode == PassivePhysics && _context.TrafficDriver);
  // Other cars and things without a body are never ignored, whatever their mass.
  if (!isTraffic || other || !body) return false;
  return VehicleContactResponse::GetContactMass(body, false) <
         VehicleContactResponse::GetMinimumTrafficContactMass(&_body);
}

void VehicleSimulationController::RegisterContactFallback(engine::Vec3 impulse) {
  _context.LastContactImpulse = impulse;
  ++_context.FallbackContactCount;
}

// --- the change itself ---------------------------------------------------------------------------------------

void VehicleSimulationController::ChangeMode(VehicleSimulationMode mode, Resets resets) {
  VehicleSimulationMode old = _mode;
  if (mode != DravoDriving) IsCoasting = false;
  if (mode != old && ObservationProvider) ObservationProvider->InvalidateSharedShapes();
  // Read while the mode is still the old one and before the motor is deactivated, or the speed of
  // a car in traffic would be lost.
  VehicleMotionState motion = CaptureMotion();
  if (resets.motion) motion = {VehicleGroundContact::Unknown, _body.Position(), _body.Rotation()};
  if (old == Traffic && mode != Traffic) _traffic->Deactivate();
  if (resets.traffic && _traffic) _traffic->Reset();

  bool placing = IsBeingPlaced(), drives = mode == DravoDriving && !placing;
  if (!drives) {
    _backend.ClearDravoInput();
    _backend.SetDravoEnabled(false);
    _backend.SetPrecisePhysics(false);
  }
  _backend.SetCollisionServicesEnabled(!placing && mode != Inactive);
  _backend.SetPassiveCollidersEnabled(!placing && mode == PassivePhysics);
  ConfigureBody(mode, motion, resets, placing);
  // The wheels come on only after the body is dynamic and awake; on the way out they go off before
  // it is frozen.
  if (drives) {
    _backend.SetPrecisePhysics(_context.Precise);
    _body.WakeUp();
    _backend.SetDravoEnabled(true);
  }
  _backend.SetAssistsEnabled(drives && IsAlive());

  _mode = mode;
  if (mode == Traffic) _context.TrafficDriver = true;
  // The same mode has still been applied in full above, which Resume and placements rely on; only
  // the event is left out.
  if (mode == old) return;
  if (mode == Traffic) _traffic->Activate(motion);
  // Before the event, so that tokens and requests its handlers make belong to the new state and
  // survive.
  Invalidate();
  ModeChanged(old, mode);
}

void VehicleSimulationController::ConfigureBody(VehicleSimulationMode mode, const VehicleMotionState& motion,
                                                Resets resets, bool placing) {
  bool dynamic = !placing && (mode == PassivePhysics || mode == DravoDriving);
  bool wasKinematic = _body.IsKinematic();
  // Must come while the body is still dynamic, before it is made kinematic below.
  if (!dynamic && !wasKinematic) _body.Sleep();  // which also stops it
  if (mode != PassivePhysics || resets.traffic || placing) _context.ImpactCcdRemaining = 0;
  _body.SetKinematic(!dynamic);
  _body.SetContinuous(dynamic &&
                      (mode == DravoDriving ? _drivingCollisionMode : _context.ImpactCcdRemaining > 0));
  _body.SetDetectsCollisions(mode != Inactive && !placing);
  // A body that was already dynamic keeps its own velocity, as from PassivePhysics to
  // DravoDriving. One leaving Traffic at 12 m/s was kinematic and is given that speed.
  if (!dynamic || !(wasKinematic || resets.motion)) return;
  // The speed of a car in traffic carries over; after a reset the motion is at rest.
  _body.SetVelocity(motion.Velocity);
  _body.SetAngularVelocity(motion.AngularVelocity);
  if (wasKinematic) _body.WakeUp();
}

}  // namespace vehicles
