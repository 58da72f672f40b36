#pragma once
// The player's controls as a vehicle sees them. It passes on the commands of VehicleInputSystem while it is
// switched on.

#include <functional>
#include <vector>

#include "engine/scene/component.h"
#include "game/vehicles/features/input/i_vehicle_input.h"

namespace vehicles {

class PlayerVehicleInput : public engine::Component, public IVehicleInput {
 public:
  engine::Event<> EjectionExitVehicle;  // out through the windscreen

  float GetSteering() const override;
  float GetAcceleration() const override;
  float GetSteeringSecondary() const override;
  float GetAccelerationSecondary() const override;
  float GetAccelerationAir() const override;
  float GetSteeringAir() const override;
  bool GetBraking() const override;
  bool GetShifting() const override;
  bool GetSpeedShiftUp() const override;
  bool GetSpeedShiftDown() const override;
  bool GetSecondaryFire() const override;
  engine::Vec2 GetMovement() const override;
  float GetCameraDeltaY() const override;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  template <class... Args>
  void Forward(engine::Event<Args...>& from, engine::Event<Args...>& to);

  std::vector<std::function<void()>> _removeForwarders;
};

}  // namespace vehicles
