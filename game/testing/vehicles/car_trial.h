#pragma once
// One car on an endless level ground of triangles, with the player's controls in the test's hands.
//
//   CarTrial trial("marlin");
//   trial.Cruise(80);
//   VehicleInputSystem::Braking = true;
//   trial.Run(1);

#include <functional>
#include <string>

#include "game/testing/vehicles/handling_trial.h"
#include "game/vehicles/features/input/vehicle_input_system.h"
#include "game/vehicles/physics/cars/mortavin_car.h"

namespace vehicles::test {

class CarTrial : public HandlingTrial {
 public:
  explicit CarTrial(const std::string& name, float step = 0.02f,
                    const std::function<void(engine::EngineOptions&)>& change = nullptr);
  ~CarTrial() override { VehicleInputSystem::ResetInput(); }

  ::engine::test::TestEngine engine;
  MortavinCar* car = nullptr;
  IVehicleInput* player = nullptr;

  MortavinCar& AddCar(const std::string& name, ::engine::Vec3 ground, float yaw = 0);
  void Cruise(float speed) override;  // at once, and lets the gearbox follow

 private:
  void SetPedal(float pedal) override { VehicleInputSystem::Vertical = pedal; }
  void SetSteering(float steering) override { VehicleInputSystem::Horizontal = steering; }
  void SetHandBrake(bool isPulled) override { VehicleInputSystem::Braking = isPulled; }
  void SetNitro(bool isPressed) override { VehicleInputSystem::Shifting = isPressed; }
};

}  // namespace vehicles::test
