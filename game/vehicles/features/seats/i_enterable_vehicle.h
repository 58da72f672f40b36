#pragma once
// The seats of a vehicle, and those who take them. Drivers and passengers are Tracked: seats hold them by Ref.

#include <vector>

#include "engine/base/event.h"
#include "engine/math/vec.h"

namespace engine {
class Node;
}
namespace player {
class RigUniversal;
}
namespace scene {
class IDamage;
}

namespace vehicles {

class IVehicle;
class IVehicleInput;

class IVehicleDriver {
 public:
  virtual ~IVehicleDriver() = default;
  virtual IVehicleInput* GetVehicleInput() = 0;
  virtual void OnExitVehicle() = 0;              // he has lost the seat
  virtual bool CanForceExitVehicle() const = 0;  // others may throw him out
};

class IVehiclePassenger {
 public:
  virtual ~IVehiclePassenger() = default;
  virtual engine::Vec3 GetPosition() const = 0;
  virtual void OnEnterVehicle(player::RigUniversal& seat) = 0;
  virtual void OnExitVehicle() = 0;
};

class IVehiclePassengers {
 public:
  virtual ~IVehiclePassengers() = default;
  virtual bool IsFull() const = 0;
  virtual int GetCount() const = 0;
  // The free seat nearest to him, or the one he has; null when none is free.
  virtual player::RigUniversal* AddPassenger(IVehiclePassenger& passenger) = 0;
  virtual void RemovePassenger(IVehiclePassenger& passenger) = 0;
  virtual std::vector<engine::Ref<IVehiclePassenger>> GetPassengers() const = 0;
};

// A component on the vehicle's own node. What it refuses, it refuses silently.
class IEnterableVehicle {
 public:
  virtual ~IEnterableVehicle() = default;
  engine::Event<> OnEnter, OnExit;  // of a driver

  virtual bool HasDriver() const = 0;
  virtual engine::Node* GetVehicleGo() = 0;
  // Where the middle of somebody is who has got out: left, else right, else on top.
  virtual engine::Vec3 GetExitPosition() = 0;
  virtual engine::Vec3 GetNearExitPosition(engine::Vec3 position) = 0;  // the free one nearest to there
  // Throws out a driver who can be thrown out. It does not look at the lock: ask CanEnter first.
  virtual bool Enter(IVehicleDriver* driver) = 0;
  virtual void Exit() = 0;
  virtual bool CanExit() = 0;  // there is room to get out
  virtual bool CanEnter() = 0;
  virtual void Lock() = 0;  // against drivers only
  virtual void Unlock() = 0;

  virtual bool CanEnterPassenger() = 0;
  virtual bool EnterPassenger(IVehiclePassenger& passenger) = 0;
  virtual void ExitPassenger(IVehiclePassenger& passenger) = 0;  // he stays where there is no room
  virtual void ExitPassengers() = 0;                             // whether there is room or not

  virtual scene::IDamage* GetDamageSystem() = 0;
  virtual IVehicle* GetVehicle() = 0;
  virtual void ActivateOptimization() = 0;
  virtual void DeactivateOptimization() = 0;
};

}  // namespace vehicles
