#pragma once

#include "game/vehicles/physics/dynamics/drivetrain/transmission.h"

namespace engine {
class Json;
}

namespace vehicles {

// In content files its ratio alone, or [ratio, minRPM, maxRPM].
struct Gear {
  float ratio = 0;               // below 0: reverse; 0: neutral
  float minRPM = 0, maxRPM = 0;  // of the wheels, for which it is meant
  std::string FromJson(const engine::Json& json);
  engine::Json ToJson() const;
};

struct GearboxSettings {
  std::vector<Gear> gears;  // from reverse upwards
  int startGear = 0;
  bool skipNeutral = false;
  bool autoCalculateRpmRanges = true;
  float shiftDelay = 0;  // hundredths of a second without torque
  float shiftThreshold = 0;
  void Fields(engine::Archive& a);
};

class GearboxTransmission : public Transmission, public GearboxSettings {
 public:
  GearboxTransmission(const TransmissionSettings& common, const GearboxSettings& own)
      : Transmission(common), GearboxSettings(own) {}

  int currentGear = 0;  // index into the gears
  int firstGear = 0;    // the one after neutral
  float curGearRatio = 0;
  float shiftTime = 0;  // what is left of the delay

  void Shift(int direction);
  void ShiftToGear(int index);
  void GetFirstGear();
  void CalculateRpmRanges();
  bool IsReversing() const override { return curGearRatio < 0; }

  void OnCreated() override;
  void OnEnabled() override;
  void OnUpdate() override;
  void OnFixedUpdate() override;

 private:
  int LastGear() const { return int(gears.size()) - 1; }
  int Neighbour(int direction) const;
  void Drive();
  void ShiftAutomatically(float wheelRpm);
  bool WantsUpshift(float wheelRpm) const;
  bool WantsDownshift(float wheelRpm) const;
};

}  // namespace vehicles
