#pragma once

#include <vector>

#include "game/vehicles/physics/dynamics/drivetrain/drive_force.h"
#include "game/vehicles/physics/dynamics/step_order.h"

namespace engine {
class Archive;
}

namespace vehicles {

class VehicleParent;

struct TransmissionSettings {
  float strength = 1;  // against dents; 1: they don't harm it
  bool automatic = false;
  bool skidSteerDrive = false;  // its wheels may turn against each other
  float driveDividePower = 3;   // each of n driven wheels gets (1/n) to this power
  void Fields(engine::Archive& a);
};

// Between the engine and the wheels. It is driven through the DriveForce on its own node.
class Transmission : public engine::Component, public TransmissionSettings {
 public:
  float health = 1;
  float maxRPM = -1;  // -1: to be read from the engine's curve
  std::vector<DriveForce*> outputDrives;

  void ResetMaxRPM() { maxRPM = -1; }
  virtual bool IsReversing() const = 0;

  void OnCreated() override;
  int UpdateOrder() const override { return kStepTransmission; }

 protected:
  explicit Transmission(const TransmissionSettings& settings) : TransmissionSettings(settings) {}
  void SetOutputDrives(float ratio);

  VehicleParent* vp = nullptr;
  DriveForce* targetDrive = nullptr;  // what comes in
  DriveForce newDrive;                // what goes out
};

struct ContinuousSettings {
  float minRatio = 1, maxRatio = 1;  // when it pulls away, and at full speed
  bool canReverse = false;
  float manualShiftRate = 0.5f;  // of the whole range, a second
  void Fields(engine::Archive& a);
};

// Without gears: its ratio glides.
class ContinuousTransmission : public Transmission, public ContinuousSettings {
 public:
  ContinuousTransmission(const TransmissionSettings& common, const ContinuousSettings& own)
      : Transmission(common), ContinuousSettings(own) {}

  float targetRatio = 0;  // 0 to 1 within the range
  float currentRatio = 0;
  bool reversing = false;

  bool IsReversing() const override { return reversing; }
  void OnFixedUpdate() override;
};

}  // namespace vehicles
