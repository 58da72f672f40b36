#pragma once
// Everything that can be driven, as the rest of the game sees it. Each is a component; hold it by Ref.

#include <array>
#include <vector>

#include "engine/base/event.h"
#include "engine/data/enum.h"

namespace engine {
class Node;
class RigidBody;
}  // namespace engine

namespace vehicles {

class IVehicleInput;
class VehicleCameraData;

ENGINE_ENUM(VehicleType, Car, Helicopter, Robot, Plane, Boat, Dragon);

class IVehicleActivator {
 public:
  virtual ~IVehicleActivator() = default;
  virtual void ActivateVehicle() = 0;    // wakes it for a driver
  virtual void SleepVehicle() = 0;       // parks it
  virtual void DeactivateVehicle() = 0;  // switches it off
};

// What the dashboard shows.
class IVehicleTachometer {
 public:
  virtual ~IVehicleTachometer() = default;
  virtual int GetCurrentGear() const = 0;
  virtual float GetMotorRpm() const = 0;
  virtual float GetPowerShift() const = 0;  // nitro, 0 to 100
  virtual bool HasPowerShift() const = 0;
  virtual bool IsAutomaticGear() const = 0;
  virtual bool IsNeutralGear() const = 0;
};

// Cheaper physics, for whatever the player doesn't drive.
class IVehicleOptimizer {
 public:
  virtual ~IVehicleOptimizer() = default;
  virtual void ActivateOptimization() = 0;
  virtual void DeactivateOptimization() = 0;
};

class INitroVehicle {
 public:
  virtual ~INitroVehicle() = default;
  engine::Event<float> OnNitroChanged;      // 0 to 100
  virtual float GetPowerShift() const = 0;  // 0 to 100
  virtual void ResetNitro() = 0;            // fills the tank
};

// Something inside a vehicle that IVehicle::GetController finds by its type.
class IVehicleController {
 public:
  virtual ~IVehicleController() = default;
};

class IVehicle {
 public:
  virtual ~IVehicle() = default;

  virtual void SetInput(IVehicleInput* input) = 0;  // null: no driver
  virtual engine::Node* GetTransform() const = 0;
  virtual engine::Node* GetMovingTransform() const = 0;  // what followers and the camera hold on to
  virtual engine::RigidBody* GetRigidBody() const = 0;   // some kinds have none
  // km/h for cars and boats, 2.7 times m/s for helicopters, m/s for planes.
  virtual float GetSpeed() const = 0;
  virtual const VehicleCameraData* GetCameraSettings() const = 0;
  virtual const std::vector<engine::Ref<engine::Node>>& GetCameraViewsPositions() const = 0;
  virtual bool IsGrounded() const = 0;  // wheels on the ground, hull in the water
  virtual bool HasSiren() const { return false; }
  virtual bool IsSirenOn() const { return false; }
  bool HasActivator() { return GetActivator() != nullptr; }
  bool HasTachometer() { return GetTachometer() != nullptr; }
  bool HasOptimizer() { return GetOptimizer() != nullptr; }
  virtual IVehicleActivator* GetActivator() { return nullptr; }
  virtual IVehicleTachometer* GetTachometer() { return nullptr; }
  virtual IVehicleOptimizer* GetOptimizer() { return nullptr; }
  virtual VehicleType GetVehicleType() const = 0;
  // The vehicle itself when it is a T, else the first of its inner controllers that is; else null.
  template <class T>
  T* GetController() {
    if (auto* self = dynamic_cast<T*>(this)) return self;
    for (IVehicleController* inner : InnerControllers()) {
      if (auto* found = dynamic_cast<T*>(inner)) return found;
    }
    return nullptr;
  }
  virtual engine::Node* GetTopPoint() const = 0;  // where markers sit
  virtual engine::Node* GetEjectionPoint() const = 0;

 protected:
  virtual std::array<IVehicleController*, 2> InnerControllers() { return {}; }
};

}  // namespace vehicles
