#pragma once

#include "game/vehicles/physics/dynamics/drivetrain/drive_force.h"
#include "game/vehicles/physics/dynamics/drivetrain/motor.h"

namespace vehicles {

class GearboxTransmission;

struct GasMotorSettings {
  // By thousands of rpm; its last key is the highest speed.
  engine::Curve torqueCurve = engine::Curve::EaseInOut(0, 0, 8, 1);
  float inertia = 0;  // 0 to 1
  bool canReverse = false;
  float driveDividePower = 3;  // each of n outputs gets (1/n) to this power
  bool pitchIncreaseBetweenShift = false, pitchDecreaseWithoutThrottle = true;
  void Fields(engine::Archive& a);
};

// An engine that turns wheels. It needs a DriveForce on its own node.
class GasMotor : public Motor, public GasMotorSettings {
 public:
  GasMotor(const MotorSettings& motor, const GasMotorSettings& gas) : Motor(motor), GasMotorSettings(gas) {}

  std::vector<DriveForce*> outputDrives;
  GearboxTransmission* transmission = nullptr;  // its shifts are heard
  bool FreeRev = false;                         // it revs, but drives nothing
  float PitchFactor = 1, AirPitch = 1;

  void GetMaxRPM();  // after a change of the torque curve

  void OnCreated() override;
  void OnFixedUpdate() override;
  void OnUpdate() override;

 private:
  void ReadThrottle();
  void Run();
  float ShiftPitch() const;

  DriveForce* _targetDrive = nullptr;
  bool _shifting = false;
  float _actualAccel = 0, _maxRpm = 0;  // the latter in thousands
};

}  // namespace vehicles
