/*
 * Turns the driver's pedals and steering into values that the hover wheels read. Each fixed step
 * the motor writes a target speed, a target force and the float state into its wheels, and the
 * steering writes a steer rate into its own list of them. No force is applied here: the wheels do
 * that afterwards.
 */
#include "game/vehicles/physics/dynamics/hover/hover_drive.h"

#include "engine/base/clock.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "game/vehicles/physics/dynamics/f.h"
#include "game/vehicles/physics/dynamics/hover/hover_wheel.h"
#include "game/vehicles/physics/dynamics/vehicle_parent.h"

namespace vehicles {

void HoverMotorSettings::Fields(engine::Archive& a) { a("forceCurve", forceCurve); }

void HoverSteerSettings::Fields(engine::Archive& a) {
  a("steerRate", steerRate)("steerCurve", steerCurve)("steerCurveStretch", steerCurveStretch);
  a("rotate", rotate)("maxDegreesRotation", maxDegreesRotation)("rotationOffset", rotationOffset);
}

void HoverMotor::OnFixedUpdate() {
  Motor::OnFixedUpdate();
  float pedal = Vp->accelInput - (Vp->brakeIsReverse ? Vp->brakeInput : 0);
  ActualInput = F::Sign(pedal) * inputCurve(std::fabs(pedal));
  float extra = BoostPower(), throttle = ignition ? ActualInput * (1 + extra) : 0;
  // The force has no sign; the direction travels in targetSpeed. With the default curve it fades
  // from full at rest to none at 50 m/s, and boost shifts the lookup to a lower speed.
  float force = Health * std::fabs(throttle) * forceCurve(std::fabs(Vp->localVelocity.z) - extra) * power;
  for (HoverWheel* wheel : wheels) {
    wheel->targetSpeed = throttle * forceCurve.LastTime();
    wheel->targetForce = force;
    wheel->SetFloatState(ignition && Health > 0);
  }
}

void HoverMotor::OnUpdate() {
  if (Snd && ignition) {
    float effort = F::MaxAbsAb(ActualInput, Vp->steerInput * 0.5f);
    TargetPitch = effort * (1 - forceCurve(std::fabs(Vp->localVelocity.z)));
  }
  Motor::OnUpdate();
}

void HoverSteer::OnCreated() { _vp = F::GetTopmostParentComponent<VehicleParent>(GetNode()); }

void HoverSteer::OnFixedUpdate() {
  // By default the steering weakens from 1 at rest to 0.1 at 30 m/s; a stretch of 2 moves that end
  // to 60 m/s. The stretch must not be 0.
  steerAmount = steerCurve(std::fabs(_vp->localVelocity.z / steerCurveStretch)) * _vp->steerInput;
  for (HoverWheel* wheel : steeredWheels) wheel->steerRate = steerAmount * steerRate;
}

void HoverSteer::OnUpdate() {
  if (!rotate) return;
  steerRot = engine::Lerp(steerRot, steerAmount * maxDegreesRotation + rotationOffset,
                          steerRate * 0.1f * engine::TheClock().TimeScale());
  engine::Vec3 angles = GetNode().LocalRotation().Euler();
  GetNode().SetLocalRotation(engine::Quat::FromEuler(angles.x, angles.y, steerRot));
}

}  // namespace vehicles
