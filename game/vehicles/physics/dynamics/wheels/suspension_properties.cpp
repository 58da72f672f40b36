/*
 * Flips a wheel's steer, drive and brake settings one at a time, or puts a whole preset on the
 * vehicle. Pressing the button moves to the next preset, which writes the steering limit and
 * skid-steer mode, then hands each wheel's values to its toggle. The toggle stores them and has
 * the Suspension on its node update its properties.
 */
#include "game/vehicles/physics/dynamics/wheels/suspension_properties.h"

#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/node.h"
#include "game/vehicles/physics/dynamics/assists/steering_control.h"
#include "game/vehicles/physics/dynamics/drivetrain/transmission.h"
#include "game/vehicles/physics/dynamics/wheels/suspension.h"

namespace vehicles {

void SuspensionPropertyToggle::ToggleProperty(size_t index) {
  if (index < properties.size()) SetProperty(index, !properties[index].toggled);
}

void SuspensionPropertyToggle::SetProperty(size_t index, bool value) {
  if (index >= properties.size()) return;
  properties[index].toggled = value;
  GetNode().Require<Suspension>().UpdateProperties();
}

void PropertyToggleSetter::ChangePreset() {
  if (presets.empty()) return;
  // Wraps at the end: with three presets, 2 goes back to 0.
  currentPreset = (currentPreset + 1) % presets.size();
  const PropertyTogglePreset& chosen = presets[currentPreset];
  steerer->limitSteer = chosen.limitSteer;
  transmission->skidSteerDrive = chosen.skidSteerTransmission;
  // Stops at the shorter list; SetProperty drops values beyond a wheel's own properties.
  for (size_t i = 0; i < std::min(chosen.wheels.size(), suspensionProperties.size()); ++i) {
    const std::vector<bool>& values = chosen.wheels[i].preset;
    for (size_t j = 0; j < values.size(); ++j) suspensionProperties[i]->SetProperty(j, values[j]);
  }
}

void PropertyToggleSetter::OnUpdate() {
  if (!changeButton.empty() && engine::TheInput().WentDown(changeButton)) ChangePreset();
}

}  // namespace vehicles
