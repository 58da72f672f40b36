/*
 * Shares the drive among the active outputs and brings their speed back to the engine's side, for
 * every kind of transmission. The one without gears also finds its ratio here, from wheel speed or
 * held buttons, and fills newDrive before it calls SetOutputDrives.
 */
#include "game/vehicles/physics/dynamics/drivetrain/transmission.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "game/vehicles/physics/dynamics/f.h"
#include "game/vehicles/physics/dynamics/vehicle_parent.h"

namespace vehicles {

using engine::Clamp01;

void TransmissionSettings::Fields(engine::Archive& a) {
  a("strength", strength)("automatic", automatic);
  a("skidSteerDrive", skidSteerDrive)("driveDividePower", driveDividePower);
}

void ContinuousSettings::Fields(engine::Archive& a) {
  a("minRatio", minRatio)("maxRatio", maxRatio)("canReverse", canReverse)("manualShiftRate", manualShiftRate);
}

void Transmission::OnCreated() {
  vp = F::GetTopmostParentComponent<VehicleParent>(GetNode());
  targetDrive = &GetNode().Require<DriveForce>();
}

void Transmission::SetOutputDrives(float ratio) {
  auto count = std::ranges::count_if(outputDrives, &DriveForce::active);
  // Two active outputs at a power of 3 get 0.5^3, an eighth of the torque each. With none active
  // the feedback becomes 0.
  float share = count > 0 ? 1 / float(count) : 0, split = std::pow(share, driveDividePower), feedback = 0;
  for (DriveForce* output : outputDrives) {
    if (!output->active) continue;
    output->SetDrive(newDrive, split);
    // Wheels turning against each other at 300 and -300 would otherwise cancel out to 0.
    feedback += skidSteerDrive ? std::fabs(output->feedbackRPM) : output->feedbackRPM;
  }
  targetDrive->feedbackRPM = feedback * share * ratio;
}

void ContinuousTransmission::OnFixedUpdate() {
  health = Clamp01(health);
  if (maxRPM == -1) maxRPM = targetDrive->curve->LastTime() * 1000;
  if (health > 0 && !automatic) {
    float shift = (vp->upshiftHold - vp->downshiftHold) * manualShiftRate * engine::TheClock().DeltaTime();
    targetRatio = Clamp01(targetRatio + shift);
  } else if (health > 0 && vp->groundedWheels > 0) {
    float most = std::max(maxRPM * std::fabs(currentRatio), 0.01f);
    // The feedback still holds the last ratio, which cancels out: wheels at 2000 with a ratio of 2
    // give 4000 / (8000 * 2) = 0.25. The floor of 0.01 covers the first step, when currentRatio is
    // 0.
    targetRatio = (1 - vp->burnout) * Clamp01(std::fabs(targetDrive->feedbackRPM) / most);
  }
  bool wantsBack = vp->accelInput < 0 || (vp->brakeIsReverse && vp->brakeInput > 0);
  reversing = canReverse && vp->burnout == 0 && vp->localVelocity.z < 1 && wantsBack;
  currentRatio = engine::Lerp(minRatio, maxRatio, targetRatio) * (reversing ? -1.0f : 1.0f);

  newDrive.curve = targetDrive->curve;
  // The range between minRatio and maxRatio must not contain 0.
  newDrive.rpm = targetDrive->rpm / currentRatio;
  newDrive.torque = std::fabs(currentRatio) * targetDrive->torque;
  SetOutputDrives(currentRatio);
}

}  // namespace vehicles
