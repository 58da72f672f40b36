#pragma once
// One car on an endless level ground of triangles, with the player's controls in the test's hands.
//
//   CarTrial trial("marlin");
//   trial.Cruise(80);
//   VehicleInputSystem::Braking = true;
//   trial.Run(1);
//
// The measurements each want a fresh trial. Speeds are km/h.

#include <functional>
#include <string>

#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "engine/testing/test_engine.h"
#include "game/vehicles/features/input/vehicle_input_system.h"
#include "game/vehicles/physics/cars/mortavin_car.h"
#include "game/vehicles/physics/dynamics/vehicle_parent.h"

namespace vehicles::test {

class CarTrial {
 public:
  explicit CarTrial(const std::string& name, float step = 0.02f,
                    const std::function<void(engine::EngineOptions&)>& change = nullptr);
  ~CarTrial() { VehicleInputSystem::ResetInput(); }

  ::engine::test::TestEngine engine;
  MortavinCar* car = nullptr;
  IVehicleInput* player = nullptr;

  ::engine::Node& Root() const { return car->GetNode(); }
  ::engine::RigidBody& Body() const { return *car->carRigidbody; }
  float Heading() const { return _heading; }  // degrees to the right, whole turns included
  MortavinCar& AddCar(const std::string& name, ::engine::Vec3 ground, float yaw = 0);
  // Level on top, or rising along its z. So many metres ahead of the car.
  void AddSlab(float ahead, ::engine::Vec3 size, bool rises, float yaw = 0);

  void Run(float seconds, const std::function<void()>& eachStep = nullptr);
  float RunUntil(const std::function<bool()>& condition,
                 float seconds);  // how long it took; infinite if too long
  void Cruise(float speed);       // brings it there at once and lets the gearbox follow
  void HoldSpeed(float speed);    // for one step

  // --- measurements ---
  float SecondsTo(float speed);
  float TopSpeed(bool withNitro);
  float BrakingDistance(float speed);
  float ReverseSpeed();
  float HillClimb(float degrees);  // metres in six seconds, from standing
  struct Circle {
    float radius, lean, slide;  // m; degrees outwards; most degrees between heading and course
  };
  Circle FullLock(float speed);  // 0: as fast as it goes with nitro
  float HandBrakeTurn(float speed);
  struct Jolt {
    float speedLost, turned;
  };
  Jolt OverKerb(float speed, float yaw);
  struct Jump {
    float length, landingSpeed, turned;
  };
  Jump OverRamp(float speed, float length, float height, float steeringInAir = 0);
  float SecondsOffItsRoof();

 private:
  float _step, _heading = 0;
};

}  // namespace vehicles::test
