/*
 * Works out one steering amount from input and speed in the physics step and eases each steered
 * wheel towards its share of it. The frame update reads the same amount to turn the node itself,
 * if it is a steering wheel.
 */
#include "game/vehicles/physics/dynamics/assists/steering_control.h"

#include "engine/base/clock.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "game/vehicles/physics/dynamics/f.h"
#include "game/vehicles/physics/dynamics/vehicle_parent.h"
#include "game/vehicles/physics/dynamics/wheels/suspension.h"
#include "game/vehicles/physics/time_master.h"

namespace vehicles {

void SteeringSettings::Fields(engine::Archive& a) {
  a("steerRate", steerRate)("steerCurve", steerCurve)("limitSteer", limitSteer);
  a("steerCurveStretch", steerCurveStretch)("applyInReverse", applyInReverse);
  a("rotate", rotate)("maxDegreesRotation", maxDegreesRotation)("rotationOffset", rotationOffset);
}

void SteeringControl::OnCreated() {
  _vp = F::GetTopmostParentComponent<VehicleParent>(GetNode());
  // Starts at its resting angle, so it doesn't swing there from 0.
  steerRot = rotationOffset;
}

void SteeringControl::OnFixedUpdate() {
  float speed = applyInReverse ? std::fabs(_vp->localVelocity.z) : _vp->localVelocity.z;
  // By the default curve 15 m/s leaves 0.55 of the input; a stretch of 2 moves that to 30 m/s.
  steerAmount = (limitSteer ? steerCurve(speed / steerCurveStretch) : 1) * _vp->steerInput;
  for (Suspension* wheel : steeredWheels) {
    // A wheel switched off eases back to straight instead of keeping its last angle.
    float share = !wheel->steerEnabled ? 0 : wheel->steerInverted ? -wheel->steerFactor : wheel->steerFactor;
    wheel->steerAngle =
        engine::Lerp(wheel->steerAngle, steerAmount * share, steerRate * TimeMaster::StepRate());
  }
}

void SteeringControl::OnUpdate() {
  if (!rotate) return;
  // Scaled by game time, so it stands still while that is stopped.
  steerRot = engine::Lerp(steerRot, steerAmount * maxDegreesRotation + rotationOffset,
                          steerRate * engine::TheClock().TimeScale());
  engine::Vec3 angles = GetNode().LocalRotation().Euler();
  GetNode().SetLocalRotation(engine::Quat::FromEuler(angles.x, angles.y, steerRot));
}

}  // namespace vehicles
