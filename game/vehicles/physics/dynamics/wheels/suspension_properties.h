#pragma once
// Changes while driving which wheels steer, drive and brake: four-wheel steering, turning on the spot.

#include <string>
#include <vector>

#include "engine/scene/component.h"

namespace vehicles {

class SteeringControl;
class Transmission;

struct SuspensionToggledProperty {
  enum class Properties { steerEnable, steerInvert, driveEnable, driveInvert, ebrakeEnable, skidSteerBrake };
  Properties property = Properties::steerEnable;
  bool toggled = false;
};

// Beside a Suspension. An index that it doesn't have is ignored.
class SuspensionPropertyToggle : public engine::Component {
 public:
  std::vector<SuspensionToggledProperty> properties;
  void ToggleProperty(size_t index);
  void SetProperty(size_t index, bool value);
};

struct IndividualPreset {
  std::vector<bool> preset;  // one for each of the wheel's properties
};

struct PropertyTogglePreset {
  bool limitSteer = true, skidSteerTransmission = false;
  std::vector<IndividualPreset> wheels;
};

class PropertyToggleSetter : public engine::Component {
 public:
  SteeringControl* steerer = nullptr;
  Transmission* transmission = nullptr;
  std::vector<SuspensionPropertyToggle*> suspensionProperties;
  std::vector<PropertyTogglePreset> presets;
  size_t currentPreset = 0;
  std::string changeButton;  // an action of the key bindings

  void ChangePreset();  // to the next one
  void OnUpdate() override;
};

}  // namespace vehicles
