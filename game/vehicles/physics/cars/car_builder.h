#pragma once

#include "game/vehicles/physics/cars/car_data.h"
#include "game/vehicles/physics/vehicle_fitting.h"
#include "game/vehicles/physics/vehicle_part.h"

namespace vehicles {

class MortavinCar;

// Puts one car together from its tuning and its shape.
class CarBuilder {
 public:
  CarBuilder(VehicleBuild& build, const CarTuning& tuning)
      : _build(build), _shape(build.shape), _tuning(tuning) {}
  IVehicle* Build();    // null for a trailer
  void BuildChassis();  // all that makes it move, without the car that the game talks to

 private:
  // car_builder.cpp: what moves it
  void AddRoot();
  void AddWheel(const WheelSpot& spot);
  void AddHoverWheel(const WheelSpot& spot);
  void AddLinkage(Suspension& suspension);
  void PairWheels();
  void AddSteering();
  void AddEngine();
  void AddTransmission(GasMotor& engine);
  void AddAssists();
  void AddCoupling();
  MortavinCar& AddCar();
  const AxleTuning& AxleOf(const WheelSpot& spot) const { return spot.steers ? _tuning.front : _tuning.rear; }

  // car_dressing.cpp: what is seen and heard of it
  void DressWheel(Wheel& wheel);
  void DressEngine();
  void AddViews(MortavinCar& car);
  void AddSignals(MortavinCar& car);
  void AddLamps();
  void AddDamage();

  VehicleBuild& _build;
  const VehicleShape& _shape;
  const CarTuning& _tuning;
  VehicleParent* _root = nullptr;
  std::vector<Suspension*> _suspensions;
  Motor* _motor = nullptr;
  Transmission* _transmission = nullptr;
};

}  // namespace vehicles
