/*
 * Turns the throttle into engine speed and torque, and sets the pitch of the engine's sound. Each
 * physics step Motor first settles health and nitro, then the pedals become ActualInput, and from
 * that come rpm and torque in the DriveForce on the motor's own node, which are handed on to the
 * outputs. The outputs' average speed comes back into the same DriveForce, where it shapes the
 * next step's torque and the pitch in OnUpdate.
 */
#include "game/vehicles/physics/dynamics/drivetrain/gas_motor.h"

#include "engine/base/clock.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "game/vehicles/physics/dynamics/drivetrain/gearbox_transmission.h"
#include "game/vehicles/physics/dynamics/f.h"
#include "game/vehicles/physics/dynamics/vehicle_parent.h"

namespace vehicles {

using engine::Lerp;

void GasMotorSettings::Fields(engine::Archive& a) {
  a("torqueCurve", torqueCurve)("inertia", inertia)("canReverse", canReverse)("driveDividePower",
                                                                              driveDividePower);
  a("pitchIncreaseBetweenShift", pitchIncreaseBetweenShift);
  a("pitchDecreaseWithoutThrottle", pitchDecreaseWithoutThrottle);
}

void GasMotor::OnCreated() {
  Motor::OnCreated();
  _targetDrive = &GetNode().Require<DriveForce>();
  GetMaxRPM();
}

void GasMotor::GetMaxRPM() {
  _maxRpm = torqueCurve.LastTime();
  // The links point at this motor's own curve, so the motor must outlive their use of it.
  _targetDrive->curve = &torqueCurve;
  for (DriveForce* output : outputDrives) {
    output->curve = &torqueCurve;
    if (auto* driven = output->GetNode().GetComponent<Transmission>()) driven->ResetMaxRPM();
  }
}

void GasMotor::OnFixedUpdate() {
  Motor::OnFixedUpdate();
  ReadThrottle();
  _shifting = ignition && transmission && transmission->shiftTime > 0;
  if (ignition) return Run();
  _targetDrive->rpm = _targetDrive->torque = _targetDrive->feedbackRPM = 0;
  for (DriveForce* output : outputDrives) output->SetDrive(*_targetDrive);
}

void GasMotor::ReadThrottle() {
  bool backsUp = Vp->brakeIsReverse && Vp->reversing && Vp->accelInput <= 0;
  float pedal = backsUp ? Vp->brakeInput : Vp->accelInput;
  pedal = Lerp(pedal, std::max(Vp->accelInput, Vp->burnout), Vp->burnout);
  // A NaN let through here would stay in drive.rpm for good, since Run blends each new speed with
  // the old one.
  _actualAccel = std::isnan(pedal) ? 0 : engine::Clamp(pedal, canReverse ? -1.0f : 0.0f, 1.0f);
  ActualInput = F::Sign(_actualAccel) * inputCurve(std::fabs(_actualAccel));
}

void GasMotor::Run() {
  DriveForce& drive = *_targetDrive;
  float extra = BoostPower(), answer = (1 - inertia) * engine::TheClock().TimeScale();
  // With inertia 0.9, a time scale of 1, a top of 8 and half throttle it heads for 4000 rpm, a
  // tenth of the way each step: 400, then 760.
  drive.rpm = Lerp(drive.rpm, ActualInput * _maxRpm * 1000 * (1 + extra), answer);
  if (FreeRev || drive.feedbackRPM > drive.rpm) {
    drive.torque = 0;
  } else {
    drive.torque = Health * (1 + extra) * torqueCurve(drive.feedbackRPM * 0.001f - extra) *
                   Lerp(drive.torque, ActualInput == 0 ? 0 : power, answer);
  }
  if (outputDrives.empty()) return;
  float share = 1 / float(outputDrives.size()), feedback = 0;
  for (DriveForce* output : outputDrives) {
    // Two outputs at a driveDividePower of 3 get 0.5^3, an eighth of the torque each, but the full
    // rpm.
    output->SetDrive(drive, std::pow(share, driveDividePower));
    feedback += output->feedbackRPM;
  }
  drive.feedbackRPM = feedback * share;
}

float GasMotor::ShiftPitch() const {
  if (!_shifting) return 1;
  float left = transmission->shiftTime, delay = transmission->shiftDelay;
  // The sine swells from 0 to 1 and back during the shift. The other way falls to 0: with a delay
  // of 2 it gives 1 at first and 0.5 when 1 is left.
  return pitchIncreaseBetweenShift ? std::sin(left / delay * engine::kPi)
                                   : std::min(delay, left * left) / delay;
}

void GasMotor::OnUpdate() {
  if (Snd && ignition) {
    bool idles = _actualAccel == 0, flies = Vp->groundedWheels == 0;
    AirPitch = idles && flies ? Lerp(AirPitch, 0, engine::TheClock().DeltaTime() * 0.5f) : 1;
    float throttle = idles && !flies && pitchDecreaseWithoutThrottle ? 0.5f : 1;
    PitchFactor = throttle * ShiftPitch() * AirPitch;
    // Spinning wheels let it rev as if there were no load.
    float rpm = Lerp(_targetDrive->feedbackRPM, _targetDrive->rpm, FreeRev ? 1 : Vp->burnout);
    // Wheels that spin free in a jump would make it roar at more than full volume.
    TargetPitch = engine::Clamp01(PitchFactor * std::fabs(rpm * 0.001f / _maxRpm));
  }
  // Motor may still set TargetPitch to 0 and then plays it, so it has to be worked out before
  // this.
  Motor::OnUpdate();
}

}  // namespace vehicles
