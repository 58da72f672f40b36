#pragma once
// The words that a car, its simulation controller and the traffic have in common.

#include <memory>
#include <vector>

#include "engine/data/enum.h"
#include "engine/math/vec.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace vehicles {

class DriverSettings;
class VehicleSimulationController;

// Inactive: switched off. Traffic: glides along a route, kinematic. PassivePhysics: rolls and is pushed, but nobody
// drives it. DravoDriving: wheels, springs and engine at work.
ENGINE_ENUM(VehicleSimulationMode, Inactive, Traffic, PassivePhysics, DravoDriving);
ENGINE_ENUM(VehicleDriverKind, None, AI, Player);
// A later reason outranks an earlier one.
ENGINE_ENUM(VehicleModeRequestReason, Recovery, Parking, Activation, Driver, Impact, Destroyed, Deactivation);
ENGINE_ENUM(VehicleGroundContact, Unknown, Airborne, Grounded);

// One state of one life of a car. Work that ends later takes one first and asks IsCurrent before it acts.
struct VehicleSimulationToken {
  int Generation = 0, Revision = 0;
  bool operator==(const VehicleSimulationToken&) const = default;
};

// One placement of one life.
struct VehiclePlacementToken {
  int Generation = 0, Revision = 0;
  bool operator==(const VehiclePlacementToken&) const = default;
};

// All in the world's axes.
struct VehicleMotionState {
  VehicleGroundContact GroundContact = VehicleGroundContact::Unknown;
  engine::Vec3 Position;
  engine::Quat Rotation;
  engine::Vec3 Velocity;         // m/s
  engine::Vec3 AngularVelocity;  // rad/s
  float Speed() const { return Velocity.Length(); }
};

// How far a car in traffic has come; all zero in any other state.
struct VehicleTrafficProgress {
  bool Ready = false, Arrived = false;
  float RemainingDistance = 0;  // m; infinite on a looped route
  float Speed = 0;              // m/s
  float Acceleration = 0;       // m/s²
  engine::Vec3 Destination, ExitDirection;
};

// Points in the world. Two paths are the same only when they are the same list.
using TrafficPath = std::shared_ptr<const std::vector<engine::Vec3>>;

// The car's side of a change of mode.
class IVehicleSimulationBackend {
 public:
  virtual ~IVehicleSimulationBackend() = default;
  virtual bool IsGrounded() const = 0;
  virtual void SetDravoEnabled(bool enabled) = 0;              // wheels, springs and engine
  virtual void SetPassiveCollidersEnabled(bool enabled) = 0;   // what stands in for the wheels meanwhile
  virtual void SetCollisionServicesEnabled(bool enabled) = 0;  // the obstacle for walkers, and what hits them
  virtual void SetAssistsEnabled(bool enabled) = 0;
  virtual void SetPrecisePhysics(bool precise) = 0;
  virtual void ClearDravoInput() = 0;  // no input, parking brake on
};

// Moves a car while it is in traffic.
class IVehicleTrafficMotor : public IVehicleController {
 public:
  virtual bool IsReady() const = 0;  // it has a route
  virtual VehicleMotionState Motion() const = 0;
  virtual void Activate(const VehicleMotionState& motion) = 0;
  virtual void Deactivate() = 0;
  virtual void FixedStep(float deltaTime) = 0;
  virtual void Reset() = 0;  // forgets the route
  // Whether it must give way to another car in traffic.
  virtual bool ShouldAvoidVehicle(const IVehicleTrafficMotor& /*other*/) const { return true; }
};

// The car as its traffic driver sees it.
class IVehicleTrafficController {
 public:
  virtual ~IVehicleTrafficController() = default;
  virtual VehicleSimulationController* Simulation()
      const = 0;  // null until the car has been switched on once
  virtual bool SupportsAmbientTraffic() const = 0;
  virtual bool CanPrepareTraffic() const = 0;
  virtual VehicleTrafficProgress TrafficProgress() const = 0;
  virtual bool TryStartTraffic(const TrafficPath& path, const DriverSettings* driver,
                               VehicleSimulationToken token, bool looped) = 0;
  virtual bool TryExtendTraffic(const TrafficPath& path, const DriverSettings* driver,
                                VehicleSimulationToken token, TrafficPath& merged) = 0;
  virtual bool TryEnablePassivePhysics() = 0;
  virtual bool TryRecoverTraffic(const TrafficPath& path, VehicleSimulationToken token) = 0;
};

}  // namespace vehicles
