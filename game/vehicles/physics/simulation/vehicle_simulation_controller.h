#pragma once
// Decides how one car is simulated at this moment, and keeps that consistent while drivers, spawners, impacts and
// grabs pull at it. Only it changes the mode; everybody else asks. Nothing throws: a refusal is `false`.
//
// A life of the car lasts from Resume to Suspend and has a generation of its own. Within it every change that could
// make an earlier decision stale moves the revision on and drops the pending request.

#include <limits>
#include <vector>

#include "engine/base/event.h"
#include "game/vehicles/physics/simulation/vehicle_simulation.h"

namespace engine {
class Collider;
}

namespace vehicles {

class TrafficObservationProvider;
class VehiclePhysicsInteraction;

class VehicleSimulationController : public engine::Tracked, public IVehicleController {
 public:
  static constexpr float ImpactCcdDuration = 0.25f;           // s
  static constexpr float ParkingSpeedSquared = 1;             // (m/s)²
  static constexpr float ParkingAngularSpeedSquared = 0.25f;  // (rad/s)²

  VehicleSimulationController(engine::RigidBody& body, IVehicleSimulationBackend& backend,
                              TrafficObservationProvider* observationProvider = nullptr);

  TrafficObservationProvider* ObservationProvider;
  bool IsCoasting = false;  // its driver has left, but it is still too fast to be parked
  engine::Event<VehicleSimulationMode, VehicleSimulationMode> ModeChanged;  // old, new

  // --- state ---
  VehicleSimulationMode Mode() const { return _mode; }
  VehicleDriverKind Driver() const { return _context.Driver; }
  bool IsAlive() const { return _context.Alive; }
  bool IsActive() const { return _context.Active; }
  bool IsBeingPlaced() const { return _context.PlacementInProgress; }
  bool IsTrafficEligible() const { return _context.TrafficEligible; }
  bool UsesTrafficSimulation() const { return _context.TrafficDriver; }
  bool IsPrecise() const { return _mode == VehicleSimulationMode::DravoDriving && _context.Precise; }
  bool AcceptsDravoInput() const;
  bool CanReceiveImpacts() const;
  int Generation() const { return _context.Generation; }
  engine::RigidBody& Body() const { return _body; }
  IVehicleTrafficMotor* TrafficMotor() const { return _traffic; }
  int PhysicsInteractionCount() const { return int(_context.Interactions.size()); }
  float LastImpactTime() const { return _context.LastImpactTime; }
  float LastExternalForceTime() const { return _context.LastExternalForceTime; }
  engine::Vec3 LastContactImpulse() const { return _context.LastContactImpulse; }
  int FallbackContactCount() const { return _context.FallbackContactCount; }

  // --- tokens ---
  VehicleSimulationToken CaptureToken() const { return {_context.Generation, _context.Revision}; }
  bool IsCurrent(VehicleSimulationToken token) const { return token == CaptureToken(); }
  bool IsCurrent(VehiclePlacementToken token) const;
  bool IsDrivenBy(const IVehicleInput* owner) const {
    return owner && IsActive() && owner == _context.DriverOwner;
  }
  void Invalidate();

  // --- for the car ---
  void Resume(bool alive, VehicleSimulationMode initialMode);
  void Suspend();
  bool SetDriver(VehicleDriverKind driver, const IVehicleInput* owner, bool trafficDriver);
  void SetAlive(bool alive);
  void SetPrecisePhysics(bool precise);
  void RegisterTrafficMotor(IVehicleTrafficMotor* motor);  // the car keeps it alive
  void FixedStep(float deltaTime);

  // --- asking for a mode ---
  // Keeps it for the next step, unless a request of a higher reason waits.
  bool RequestMode(VehicleSimulationMode mode, VehicleModeRequestReason reason, VehicleSimulationToken token);
  bool ApplyPendingMode();
  bool TrySetMode(VehicleSimulationMode mode, VehicleModeRequestReason reason);  // at once
  bool CanApply(VehicleSimulationMode mode, VehicleModeRequestReason reason) const;
  VehicleSimulationMode PreferredDrivingMode() const;

  // --- traffic ---
  void SetTrafficEligibility(bool eligible);
  bool CanUpdateTrafficRoute(VehicleSimulationToken token) const;
  bool TryCommitTrafficRoute(VehicleSimulationToken token);
  bool TryBeginTrafficManeuver();  // hands it to physics, so that its driver can steer round an obstacle
  bool ShouldAvoidObstacle(engine::Collider* collider) const;
  VehicleMotionState CaptureMotion() const;

  // --- teleporting: frozen and without collisions between the two calls ---
  VehiclePlacementToken BeginPlacement();
  bool EndPlacement(VehiclePlacementToken token);

  // --- impacts; others come through VehiclePhysicsBridge ---
  bool PrepareImpact(bool externalForce);
  void BeginImpactCcd();
  VehiclePhysicsInteraction BeginPhysicsInteraction();
  bool IsCurrentInteraction(int generation, int id) const;
  void EndPhysicsInteraction(int generation, int id);
  bool IgnoresLightContact(engine::RigidBody* body, const VehicleSimulationController* other) const;
  void RegisterContactFallback(engine::Vec3 impulse);

  static bool CanPark(const engine::RigidBody& body);

 private:
  static constexpr float kNever = -std::numeric_limits<float>::infinity();
  struct Context {
    bool Active = false, Alive = true, TrafficEligible = false, TrafficDriver = false, Precise = false;
    const IVehicleInput* DriverOwner = nullptr;  // only ever compared
    VehicleDriverKind Driver = VehicleDriverKind::None;
    int Generation = 0, Revision = 0, PlacementRevision = 0;
    bool PlacementInProgress = false;
    std::vector<int> Interactions;
    int NextInteraction = 0;
    float ImpactCcdRemaining = 0;
    float LastImpactTime = kNever, LastExternalForceTime = kNever;
    engine::Vec3 LastContactImpulse;
    int FallbackContactCount = 0;
  };
  struct PendingRequest {
    bool HasValue = false;
    VehicleSimulationMode Mode{};
    VehicleModeRequestReason Reason{};
    VehicleSimulationToken Token;
  };
  struct Resets {
    bool traffic = false, motion = false;
  };

  void BeginLife(bool active);
  bool HasDriver() const { return _context.Driver != VehicleDriverKind::None; }
  bool CanGlide() const;
  void ChangeMode(VehicleSimulationMode mode) { ChangeMode(mode, Resets()); }
  void ChangeMode(VehicleSimulationMode mode, Resets resets);
  void ConfigureBody(VehicleSimulationMode mode, const VehicleMotionState& motion, Resets resets,
                     bool placing);

  engine::RigidBody& _body;
  IVehicleSimulationBackend& _backend;
  const bool _drivingCollisionMode;  // whether the body is swept while it is driven
  Context _context;
  PendingRequest _pending;
  IVehicleTrafficMotor* _traffic = nullptr;
  VehicleSimulationMode _mode = VehicleSimulationMode::Inactive;
};

}  // namespace vehicles
