#pragma once
// A kit car as the rest of the game sees it.

#include "game/vehicles/physics/body_vehicle.h"
#include "game/vehicles/physics/kit_car/vehicle_control.h"

namespace vehicles {

class TovCar : public BodyVehicle {
 public:
  TovCar(VehicleBuild& build, VehicleControl& vehicleControl)
      : BodyVehicle(build), vehicleControl(vehicleControl) {}

  VehicleControl& vehicleControl;

  void SetInput(IVehicleInput* input) override { vehicleControl.SetInput(input); }
  float GetSpeed() const override { return vehicleControl.speed; }
  bool IsGrounded() const override { return true; }
  VehicleType GetVehicleType() const override { return VehicleType::Car; }
};

}  // namespace vehicles
