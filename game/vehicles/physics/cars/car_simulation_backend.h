#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "game/vehicles/physics/simulation/vehicle_simulation.h"

namespace engine {
class SphereCollider;
}

namespace vehicles {

class MortavinCar;
class VehicleNpcDamageCollider;
class Wheel;

// Switches a car's components as its simulation mode asks.
class CarSimulationBackend : public IVehicleSimulationBackend {
 public:
  static constexpr int PlayerSolverIterations = 10;
  static constexpr float ParkedSuspensionCompression = 0.5f;

  explicit CarSimulationBackend(MortavinCar& car);

  bool IsGrounded() const override;
  void SetDravoEnabled(bool enabled) override;
  void SetPassiveCollidersEnabled(bool enabled) override;
  void SetCollisionServicesEnabled(bool enabled) override;
  void SetAssistsEnabled(bool enabled) override;
  void SetPrecisePhysics(bool precise) override;
  void ClearDravoInput() override;

 private:
  // Without springs the car stands on a ball in each wheel.
  struct ParkedPhysicsState {
    engine::Node* Root = nullptr;
    std::vector<engine::SphereCollider*> Colliders;  // as the wheels
    std::vector<engine::SphereCollider*> Stand;      // of a bike, which would fall over
    bool Enabled = false;
  };

  void SetParkedWheelCollidersState(bool state);
  void BuildParkedState();
  void SetStandState(bool state);
  static void Settle(Wheel& wheel);

  MortavinCar& _car;
  std::vector<engine::Component*> _vehicleComponents, _assists, _collisionServices;
  VehicleNpcDamageCollider* _npcDamageCollider;
  ParkedPhysicsState _parkedPhysics;
};

}  // namespace vehicles
