/*
 * Declares one component that answers for the car through several vehicle interfaces, being its
 * own activator, tachometer and optimizer. The raw pointers at the top belong to others and have
 * to be set before OnCreated, which uses the body, the vehicle and the motor to build the
 * simulation controller. From then on OnUpdate hands over the driver's controls and OnFixedUpdate
 * steps the controller. The controller owns the mode; the car asks it for changes and must cope
 * with a refusal.
 */
#pragma once
// The game's ordinary car or bike: the glue between its driver, its simulation controller, its wheels and engine,
// and the rest of the game. CarData builds it.

#include <memory>
#include <vector>

#include "engine/scene/component.h"
#include "game/scene/damage/i_attacker_provider.h"
#include "game/vehicles/physics/simulation/vehicle_simulation_controller.h"
#include "game/vehicles/physics/traffic/traffic_vehicle_settings.h"

namespace engine {
class AudioSource;
}
namespace scene {
class IDamage;
}

namespace vehicles {

class CarSimulationBackend;
class GearboxTransmission;
class Motor;
class TrafficVehicleRecovery;
class VehicleParent;
struct CarTrafficGear;

class MortavinCar : public engine::Component,
                    public IVehicle,
                    public IVehicleActivator,
                    public IVehicleOptimizer,
                    public IVehicleTachometer,
                    public INitroVehicle,
                    public scene::IAttackerProvider,
                    public IVehicleTrafficController {
 public:
  // 10 m/s reads as 36 km/h. Traffic code divides by it to bring a driver's top speed back to m/s.
  static constexpr float MetersPerSecondToKilometersPerHour = 3.6f;
  // Scales for display only: pitch and boost are shares that get multiplied by them, and neither
  // limits the motor.
  static constexpr float MaxRpm = 5300, MaxBoost = 100;
  static constexpr float MinSensitiveDamage = 0.25f;  // share of its health below which the engine suffers

  MortavinCar();
  // Defined in the source file, where the types behind the unique_ptrs are complete; a default
  // here would not compile against the forward declarations.
  ~MortavinCar() override;

  engine::Node* carTransform = nullptr;
  engine::RigidBody* carRigidbody = nullptr;
  VehicleParent* vehicle = nullptr;
  Motor* motor = nullptr;
  GearboxTransmission* transmission = nullptr;  // may be missing
  const VehicleCameraData* cameraSettings = nullptr;
  std::vector<engine::Ref<engine::Node>> cameraPositions;
  engine::Node *topPoint = nullptr, *ejectionPoint = nullptr;
  // May be null as well; ActivateHorn then does nothing.
  engine::AudioSource* hornAudio = nullptr;
  engine::AudioSource* sirenAudio = nullptr;  // may be missing
  std::vector<engine::Node*> sirenLights;
  TrafficVehicleSettings trafficSettings;

  // Held at a start line: the engine revs, the car stays.
  void SetMovementLocked(bool locked);
  // While true the car can neither start nor recover traffic, and its yaw and pitch stay at zero.
  bool IsMovementLocked() const { return _isMovementLocked; }
  IVehicleInput* Input() const { return _input.Get(); }

  // IVehicle
  void SetInput(IVehicleInput* input) override;
  engine::Node* GetTransform() const override { return carTransform; }
  engine::Node* GetMovingTransform() const override { return carTransform; }
  engine::RigidBody* GetRigidBody() const override { return carRigidbody; }
  float GetSpeed() const override;
  const VehicleCameraData* GetCameraSettings() const override { return cameraSettings; }
  const std::vector<engine::Ref<engine::Node>>& GetCameraViewsPositions() const override {
    return cameraPositions;
  }
  bool IsGrounded() const override;
  // Tells whether one is fitted; IsSirenOn tells whether it sounds.
  bool HasSiren() const override { return sirenAudio != nullptr; }
  bool IsSirenOn() const override;
  IVehicleActivator* GetActivator() override { return this; }
  IVehicleTachometer* GetTachometer() override { return this; }
  IVehicleOptimizer* GetOptimizer() override { return this; }
  VehicleType GetVehicleType() const override { return VehicleType::Car; }
  // Falls back to the car's own node, so callers need no null check. The ejection point has no
  // such fallback.
  engine::Node* GetTopPoint() const override { return topPoint ? topPoint : &GetNode(); }
  engine::Node* GetEjectionPoint() const override { return ejectionPoint; }

  void ActivateVehicle() override;
  void SleepVehicle() override;
  void DeactivateVehicle() override;
  void ActivateOptimization() override;
  void DeactivateOptimization() override;

  int GetCurrentGear() const override;
  float GetMotorRpm() const override;
  float GetPowerShift() const override;
  bool HasPowerShift() const override { return true; }
  bool IsAutomaticGear() const override;
  bool IsNeutralGear() const override;
  void ResetNitro() override;

  engine::Node* GetAttacker() const override { return carTransform; }
  // Compares the node itself: a child part of the car does not count as the attacker.
  bool IsAttacker(const engine::Node* node) const override { return node == carTransform; }

  // IVehicleTrafficController: mortavin_car_traffic.cpp
  VehicleSimulationController* Simulation() const override { return _simulation.get(); }
  bool SupportsAmbientTraffic() const override { return _supportsAmbientTraffic; }
  bool CanPrepareTraffic() const override;
  VehicleTrafficProgress TrafficProgress() const override;
  // Needs a current token and a driver with sane ranges; returns false without touching the
  // present route if these first checks fail.
  bool TryStartTraffic(const TrafficPath& path, const DriverSettings* driver, VehicleSimulationToken token,
                       bool looped) override;
  // On false, merged is null; on true it is the whole route now in force, the rest of the old one
  // included.
  bool TryExtendTraffic(const TrafficPath& path, const DriverSettings* driver, VehicleSimulationToken token,
                        TrafficPath& merged) override;
  bool TryEnablePassivePhysics() override;
  bool TryRecoverTraffic(const TrafficPath& path, VehicleSimulationToken token) override;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override { ApplyDravoInput(); }
  void OnFixedUpdate() override;
  void OnContactEnter(const engine::Contact& collision) override;
  int UpdateOrder() const override;

 protected:
  std::array<IVehicleController*, 2> InnerControllers() override;

 private:
  friend class CarSimulationBackend;

  // The least a car needs to take a driver or be activated. The gearbox is left out because it may
  // be missing.
  bool HasRequiredComponents() const { return vehicle && carRigidbody && motor; }
  // Runs a call into the controller; false when the car's life has ended or begun anew within it.
  template <class Call>
  bool Outlives(Call call);

  // Null takes the driver off and silences the siren.
  void ListenTo(IVehicleInput* input);
  void ApplyDravoInput();
  void ClearDravoInput(bool parkingBrake);
  // Call it after _input or the controller's coasting has changed, as it derives the brake from
  // both.
  void UpdateParkingBrake();
  // Takes the generation that the suspension should have led to, and does nothing once the
  // controller has moved on from it.
  void PutOccupantsOut(int generation);

  void OnDamaged();
  void OnDead();
  void OnReset();
  // Passes the motor's boost on in the 0 to MaxBoost scale of GetPowerShift.
  void OnBoostChanged() { OnNitroChanged(GetPowerShift()); }
  void ActivateHorn();
  void ActivateSiren();
  void DeactivateSiren();
  void ToggleSiren();
  void ShowSirenLights(bool shown);
  void ResetVehicle();
  engine::Routine ResetRoutine();

  // mortavin_car_traffic.cpp
  void CreateTraffic();
  // Called again at each new driver and first traffic start, because the provider may not exist
  // yet when the car is created. Once found it is kept.
  void ResolveObservationProvider();
  void SetObservationPriority(bool hasPriority);
  void ResetTrafficRecovery();
  void StepTrafficRecovery(float deltaTime);

  scene::IDamage* _damage = nullptr;
  // Null means that nobody drives; the parking brake, traffic recovery and OnEnabled all read it
  // that way.
  engine::Ref<IVehicleInput> _input;
  // Keep this order: members are destroyed from the last to the first, so the controller goes
  // before the backend it refers to, and the recovery before the controller.
  std::unique_ptr<CarSimulationBackend> _backend;
  std::unique_ptr<VehicleSimulationController> _simulation;
  std::unique_ptr<TrafficVehicleRecovery> _trafficRecovery;
  std::unique_ptr<CarTrafficGear> _traffic;  // from its first time in traffic on
  // The first is fixed in OnCreated; the second changes only through SetMovementLocked, which
  // OnDisabled calls to release it.
  bool _supportsAmbientTraffic = false, _isMovementLocked = false;
};

}  // namespace vehicles
