#pragma once
// What a vehicle reads from its driver, whoever that is. The values are raw: no dead zones, no smoothing.
// Whoever implements it is a Tracked, so that vehicles hold it by Ref.

#include "engine/base/event.h"
#include "engine/math/vec.h"

namespace vehicles {

class IVehicleInput {
 public:
  virtual ~IVehicleInput() = default;

  engine::Event<> ActivateHorn, ResetVehicle, ExitVehicle;
  engine::Event<> ActivateSiren, DeactivateSiren, ToggleSiren, ToggleMusic;
  engine::Event<> FirePrimary;
  engine::Event<int> FireExtraSecondary;  // the type of the weapons

  virtual float GetSteering() const = 0;      // -1 left to 1 right
  virtual float GetAcceleration() const = 0;  // -1 backwards to 1 forwards
  virtual float GetSteeringSecondary() const = 0;
  virtual float GetAccelerationSecondary() const = 0;
  virtual float GetAccelerationAir() const = 0;  // a helicopter's lift, a plane's throttle
  virtual float GetSteeringAir() const = 0;      // a plane's rudder
  virtual bool GetBraking() const = 0;           // the hand brake
  virtual bool GetShifting() const = 0;          // nitro
  virtual bool GetSpeedShiftUp() const = 0;
  virtual bool GetSpeedShiftDown() const = 0;
  virtual bool GetSecondaryFire() const = 0;
  virtual engine::Vec2 GetMovement() const = 0;  // steering and acceleration
  virtual float GetCameraDeltaY() const = 0;     // how far the view turns in this frame
};

}  // namespace vehicles
