/*
 * Passes the engine's speed and torque through the chosen gear to the wheels, and picks that gear
 * by button or by itself. Buttons are read in OnUpdate, while the physics step counts down the
 * shift delay, fills newDrive, lets the automatic decide and sends newDrive on. A shift only sets
 * currentGear and shiftTime; the new ratio is taken up by the next physics step. There must be at
 * least one gear, and the engine must have set the curve of the incoming DriveForce before the
 * first step.
 */
#include "game/vehicles/physics/dynamics/drivetrain/gearbox_transmission.h"

#include <algorithm>

#include "engine/data/archive.h"
#include "game/vehicles/physics/dynamics/f.h"
#include "game/vehicles/physics/dynamics/vehicle_parent.h"
#include "game/vehicles/physics/time_master.h"

namespace vehicles {

using engine::Clamp;
using engine::Json;

std::string Gear::FromJson(const Json& json) {
  const std::vector<Json>& numbers = json.Items();
  if (json.IsNumber()) {
    *this = {float(json.AsFloat())};
  } else if (numbers.size() == 3 && std::ranges::all_of(numbers, &Json::IsNumber)) {
    *this = {float(numbers[0].AsFloat()), float(numbers[1].AsFloat()), float(numbers[2].AsFloat())};
  } else {
    return "expected a ratio, or [ratio, minRPM, maxRPM]";
  }
  return {};
}

Json Gear::ToJson() const {
  Json numbers = Json::List();
  for (float number : {ratio, minRPM, maxRPM}) numbers.Add(double(number));
  return numbers;
}

void GearboxSettings::Fields(engine::Archive& a) {
  a("gears", gears)("startGear", startGear)("skipNeutral", skipNeutral);
  a("autoCalculateRpmRanges", autoCalculateRpmRanges)("shiftDelay", shiftDelay)("shiftThreshold",
                                                                                shiftThreshold);
}

void GearboxTransmission::OnCreated() {
  Transmission::OnCreated();
  GetFirstGear();
}

// Put away, wrecked or set down somewhere else in top gear, it would crawl off the next time.
void GearboxTransmission::OnEnabled() {
  const bool isAtRest = vp->GetNode().Require<engine::RigidBody>().Velocity().SqrLength() < 1;
  if (isAtRest) currentGear = Clamp(startGear, 0, LastGear());
}

void GearboxTransmission::GetFirstGear() {
  auto neutral = std::ranges::find(gears, 0.0f, &Gear::ratio);
  // Gears of -4, 0, 4 and 2 give 2. Without a neutral gear firstGear stays as it was.
  if (neutral != gears.end()) firstGear = int(neutral - gears.begin()) + 1;
}

void GearboxTransmission::CalculateRpmRanges() {
  constexpr float kUsed = 0.55f;
  float most = maxRPM * 1000;
  for (int i = 0; i <= LastGear(); ++i) {
    Gear& gear = gears[size_t(i)];
    float below = gears[size_t(std::max(i - 1, 0))].ratio,
          above = gears[size_t(std::min(i + 1, LastGear()))].ratio;
    float low = 0, high = 0;
    if (gear.ratio < 0) {
      low = most / gear.ratio;
      high = above == 0 ? 0 : most / above + (most / above - low) * 0.5f;
    } else if (gear.ratio > 0) {
      high = most / gear.ratio;
      low = below == 0 ? 0 : most / below - (high - most / below) * 0.5f;
    }
    // Neighbouring ranges overlap. With a top of 8 and gears of -4, 0, 4 and 2, the gear of 4 gets
    // 0 to 2000 and the gear of 2 gets 1000 to 4000; after kUsed these are 0 to 1100 and 550 to
    // 2200. Reverse gets -1100 to 0.
    gear.minRPM = low * kUsed;
    gear.maxRPM = high * kUsed;
  }
}

int GearboxTransmission::Neighbour(int direction) const {
  int gear = currentGear + direction;
  // The loop stops at either end of the list, so a neutral gear that is first or last can still be
  // chosen.
  while ((skipNeutral || automatic) && gear > 0 && gear < LastGear() && gears[size_t(gear)].ratio == 0) {
    gear += direction;
  }
  return Clamp(gear, 0, LastGear());
}

void GearboxTransmission::Shift(int direction) { ShiftToGear(Neighbour(direction)); }

void GearboxTransmission::ShiftToGear(int index) {
  if (health <= 0) return;
  // The delay starts even if the gear stays the same, so callers check first that there is
  // something to shift to.
  shiftTime = shiftDelay;
  currentGear = Clamp(index, 0, LastGear());
}

void GearboxTransmission::OnUpdate() {
  if (automatic) return;
  if (vp->upshiftPressed && currentGear < LastGear()) Shift(1);
  if (vp->downshiftPressed && currentGear > 0) Shift(-1);
}

void GearboxTransmission::OnFixedUpdate() {
  health = engine::Clamp01(health);
  shiftTime = std::max(shiftTime - TimeMaster::StepRate(), 0.0f);
  // Read once, before any shift of this step, so that Drive and SetOutputDrives work with the same
  // ratio.
  curGearRatio = gears[size_t(currentGear)].ratio;
  if (maxRPM == -1) {
    // In thousands of rpm, whereas ContinuousTransmission keeps its maxRPM in single ones.
    maxRPM = targetDrive->curve->LastTime();
    if (autoCalculateRpmRanges) CalculateRpmRanges();
  }
  Drive();
  // In neutral this is no number, and every comparison with it lets the gearbox leave that gear.
  float wheelRpm = targetDrive->feedbackRPM / std::fabs(curGearRatio);
  if (automatic && shiftTime == 0 && vp->groundedWheels > 0) ShiftAutomatically(wheelRpm);
  SetOutputDrives(curGearRatio);
}

void GearboxTransmission::Drive() {
  newDrive.curve = targetDrive->curve;
  if (curGearRatio == 0 || shiftTime > 0) {
    newDrive.rpm = newDrive.torque = 0;
    return;
  }
  float rpm = targetDrive->rpm;
  if (automatic && skidSteerDrive) {
    float backwards = vp->brakeIsReverse ? vp->brakeInput * (1 - vp->burnout) : 0;
    // An automatic with skid steering is kept in first gear, so it can only back up by a negative
    // engine speed.
    rpm = F::Sign(vp->accelInput - backwards) * std::fabs(rpm);
  }
  // The sign of the ratio goes into the speed alone: 4000 rpm and a torque of 1 become -1000 and 4
  // in a gear of -4.
  newDrive.rpm = rpm / curGearRatio;
  newDrive.torque = std::fabs(curGearRatio) * targetDrive->torque;
}

void GearboxTransmission::ShiftAutomatically(float wheelRpm) {
  if (skidSteerDrive || vp->burnout > 0) {
    if (currentGear != firstGear) ShiftToGear(firstGear);
    return;
  }
  bool backsUp = vp->brakeInput > 0 && vp->brakeIsReverse;
  // Nearly at rest with no pedal asking for motion it keeps its gear.
  if (std::fabs(vp->localVelocity.z) <= 1 && vp->accelInput <= 0 && !backsUp) return;
  if (currentGear < LastGear() && WantsUpshift(wheelRpm)) {
    Shift(1);
  } else if (currentGear > 0 && WantsDownshift(wheelRpm)) {
    Shift(-1);
  }
}

bool GearboxTransmission::WantsUpshift(float wheelRpm) const {
  const Gear &gear = gears[size_t(currentGear)], &upperGear = gears[size_t(Neighbour(1))];
  float speed = vp->localVelocity.z, throttle = vp->accelInput;
  if (vp->brakeInput > 0 && vp->brakeIsReverse && upperGear.ratio >= 0) return false;
  if (speed < 0 && throttle == 0) return false;
  float threshold = shiftThreshold > 1 && gear.ratio < 0 ? 1 : shiftThreshold;
  float upshiftDifference = gear.maxRPM - upperGear.minRPM;
  // With ranges of 0 to 1100 and 550 to 2200 and a threshold of 0.8, it shifts up from 550 + 550 *
  // 0.8 = 990, and WantsDownshift goes back at 1100 - 440 = 660. The gap stops it from hunting
  // between the two; at 0.5 both points meet at 825.
  bool isSlow = wheelRpm < upperGear.minRPM + upshiftDifference * threshold;
  // False when the shift would go from reverse to a forward gear and the driver wants that; then
  // it happens at whatever wheel speed. While reversing in a gear of -3, throttle does this only
  // if the car rolls back slower than 30.
  bool keepsDirection = gear.ratio > 0 || upperGear.ratio <= 0 ||
                        (vp->reversing && (speed <= gear.ratio * 10 || throttle <= 0));
  return !(isSlow && keepsDirection);
}

bool GearboxTransmission::WantsDownshift(float wheelRpm) const {
  const Gear &gear = gears[size_t(currentGear)], &lowerGear = gears[size_t(Neighbour(-1))];
  float speed = vp->localVelocity.z, throttle = vp->accelInput;
  // Neutral and reverse are out of reach while there is throttle or the car still rolls forward at
  // 1 or more.
  if (lowerGear.ratio <= 0 && (throttle > 0 || speed >= 1)) return false;
  float downshiftDifference = lowerGear.maxRPM - gear.minRPM;
  bool isFast = wheelRpm > lowerGear.maxRPM - downshiftDifference * shiftThreshold;
  bool goesForward = throttle >= 0 && !(vp->brakeInput > 0 && vp->brakeIsReverse);
  bool keepsDirection =
      gear.ratio < 0 || lowerGear.ratio >= 0 || (!vp->reversing && (goesForward || gear.ratio * 10 <= speed));
  return !(isFast && keepsDirection);
}

}  // namespace vehicles
