#pragma once
// A car, bike or trailer as a designer tunes it (content/vehicles/cars.json). A record names another one under
// "like" and lists only what differs. Where wheels, lamps and seats are comes from its shape.

#include "game/vehicles/physics/dynamics/assists/balance.h"
#include "game/vehicles/physics/dynamics/assists/flip_control.h"
#include "game/vehicles/physics/dynamics/assists/steering_control.h"
#include "game/vehicles/physics/dynamics/assists/vehicle_assist.h"
#include "game/vehicles/physics/dynamics/drivetrain/gas_motor.h"
#include "game/vehicles/physics/dynamics/drivetrain/gearbox_transmission.h"
#include "game/vehicles/physics/dynamics/hover/hover_drive.h"
#include "game/vehicles/physics/dynamics/hover/hover_wheel.h"
#include "game/vehicles/physics/dynamics/wheels/suspension.h"
#include "game/vehicles/physics/dynamics/wheels/wheel.h"
#include "game/vehicles/physics/traffic/traffic_vehicle_settings.h"
#include "game/vehicles/physics/vehicle_data.h"

namespace vehicles {

class JumpAssistData;

ENGINE_ENUM(CarDrive, Gearbox, Continuous, Hover, Towed);
ENGINE_ENUM(CarBalance, None, Leaning, Upright);  // by VehicleBalance, by BikeBalance

struct AxleTuning {
  SuspensionSettings suspension;
  WheelSettings wheel;
  HoverWheelSettings hover;
  void Fields(engine::Archive& a);
};

struct CarSounds {
  engine::AudioClip *engine = nullptr, *horn = nullptr, *siren = nullptr, *nitro = nullptr, *glass = nullptr;
  void Fields(::engine::Archive& a);
};

struct CarTuning {
  VehicleParentSettings vehicle;
  float centerOfMassHeight = 0.32f;  // m above the hubs, half way between the axles
  float springHeight = 0.2f;         // m: the top of the springs above the hubs
  engine::Vec3 inertiaBox;           // m: it turns as heavily as this box; zero: as the box around it
  AxleTuning front, rear;            // in content files "axles" sets both
  SteeringSettings steering;
  HoverSteerSettings hoverSteering;

  CarDrive drive = CarDrive::Gearbox;
  MotorSettings motor;
  GasMotorSettings gas;
  HoverMotorSettings hoverMotor;
  TransmissionSettings transmission;
  GearboxSettings gearbox;
  float gearFactor = 1;  // times all forward gears: higher pulls harder and ends sooner
  ContinuousSettings continuous;

  AssistSettings assist;
  FlipSettings flip;
  const JumpAssistData* jumpAssist = nullptr;
  CarBalance balancing = CarBalance::None;
  BalanceSettings balance;
  BikeBalanceSettings bikeBalance;

  engine::Vec3 hitch,
      towerHitch;  // of a trailer: its coupling from its own root, and from that of who pulls it
  bool showsSuspension = false;  // open wheels: their linkage is seen, and crashes bend it
  float markSlip = 0.5f;         // from which tyres leave marks
  float damageFactor = 1;        // of dents; 0: it takes none
  CarSounds sounds;
  TrafficVehicleSettings traffic;
  void Fields(engine::Archive& a);
};

class CarData : public VehicleData, public CarTuning {
 public:
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;

 protected:
  IVehicle* BuildKind(VehicleBuild& build) const override;
};

}  // namespace vehicles
