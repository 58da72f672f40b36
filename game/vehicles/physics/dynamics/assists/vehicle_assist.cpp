/*
 * Adds helping forces and torques to a vehicle once per physics step. OnFixedUpdate decides
 * everything from the state in vp: with a wheel on the ground it first sets groundedFactor, which
 * scales the spin, the drift push and the downforce, so it must come before them. With no wheel
 * down, only the take-off damping runs in their place. Downforce, rolling over and the speed limit
 * are tried in both cases and make their own checks.
 */
#include "game/vehicles/physics/dynamics/assists/vehicle_assist.h"

#include "engine/data/archive.h"
#include "engine/engine.h"
#include "game/vehicles/physics/dynamics/f.h"
#include "game/vehicles/physics/dynamics/global_control.h"
#include "game/vehicles/physics/time_master.h"

namespace vehicles {

using engine::Vec3;

void AssistSettings::Fields(engine::Archive& a) {
  a("basedOnWheelsGrounded", basedOnWheelsGrounded)("driftSpinAssist", driftSpinAssist);
  a("driftSpinSpeed", driftSpinSpeed)("driftSpinExponent", driftSpinExponent)("driftSpinCurve",
                                                                              driftSpinCurve);
  a("autoSteerDrift", autoSteerDrift)("maxDriftAngle", maxDriftAngle)("driftPush", driftPush);
  a("straightenAssist", straightenAssist)("downforce", downforce)("downforceCurve", downforceCurve);
  a("invertDownforceInReverse", invertDownforceInReverse)("applyDownforceInAir", applyDownforceInAir);
  a("autoRollOver", autoRollOver)("steerRollOver", steerRollOver)("rollCheckDistance", rollCheckDistance);
  a("rollOverForce", rollOverForce)("rollSpeedThreshold", rollSpeedThreshold);
  a("angularDragOnJump", angularDragOnJump)("fallSpeedLimit", fallSpeedLimit);
  a("applyFallLimitUpwards", applyFallLimitUpwards);
}

void VehicleAssist::OnCreated() {
  BodyAssist::OnCreated();
  _initialAngularDrag = rb->AngularDrag();
}

void VehicleAssist::OnFixedUpdate() {
  if (vp->groundedWheels > 0) {
    size_t count = vp->hover ? vp->hoverWheels.size() : vp->wheels.size();
    // With basedOnWheelsGrounded, three of four wheels down give 0 and all four give 1; without it
    // a single wheel is enough for 1. In the air the last value stays, but nothing here reads it
    // then.
    groundedFactor = !basedOnWheelsGrounded || size_t(vp->groundedWheels) == count ? 1 : 0;
    // Refilled on each grounded step, so CalmTakeOff counts its 0.2 s from the last contact. The
    // drag is put back too, as a short hop may have left it at 10.
    _angDragTime = 20;
    rb->SetAngularDrag(_initialAngularDrag);
    if (driftSpinAssist > 0) AssistSpin();
    if (driftPush > 0) PushDrift();
  } else if (angularDragOnJump) {
    CalmTakeOff();
  }
  if (downforce > 0) PressDown();
  if (autoRollOver || steerRollOver) RollOver();
  float rising = vp->localVelocity.y;
  // The push opposes the whole speed along the vehicle's y, not just the excess: at a limit of 30,
  // falling at 40 pushes up with 40. The default limit of INFINITY never triggers it.
  if (std::fabs(rising) > fallSpeedLimit && (rising < 0 || applyFallLimitUpwards)) PushLocal({0, -rising, 0});
}

void VehicleAssist::CalmTakeOff() {
  _angDragTime = std::max(_angDragTime - TimeMaster::StepRate(), 0.0f);
  // The strong drag ends early when the vehicle tips to an upDot of 0.5 or less, so a real tumble
  // is not held back.
  rb->SetAngularDrag(_angDragTime > 0 && vp->upDot > 0.5f ? 10 : _initialAngularDrag);
}

float VehicleAssist::WantedYawRate() {
  Vec3 velocity = vp->localVelocity;
  if (!autoSteerDrift) {
    float pedal = vp->accelAxisIsBrake ? vp->accelInput : F::MaxAbs({vp->accelInput, -vp->brakeInput});
    // Half steering with a driftSpinSpeed of 2 asks for 1 rad/s. Rolling backwards, the pedals
    // decide the sign.
    return vp->steerInput * driftSpinSpeed * (velocity.z >= 0 ? 1 : F::Sign(pedal));
  }
  float side = F::SignOrZero(vp->steerInput);
  // Sliding to the side that is steered to asks for the full angle, otherwise it goes by the
  // steering: at 70 degrees and a steerInput of 0.5, -70 or -35. Without steering it is 0.
  targetDriftAngle = (side == F::Sign(velocity.x) ? side : vp->steerInput) * -maxDriftAngle;
  Vec3 course = velocity.Flat().Normalized(), wanted = engine::Quat::Yaw(targetDriftAngle).Forward();
  // The first term shrinks to nothing as the course nears the wanted one and changes sign beyond
  // it. The second damps the turning, and is all that is left without steering.
  return side * F::Sign(course.z - wanted.z) * (course - wanted).Length() * driftSpinSpeed -
         2 * engine::Clamp01(Vec3::Dot(course, wanted)) * vp->localAngularVel.y;
}

void VehicleAssist::AssistSpin() {
  // With the default curve and exponent, 5 m/s sideways gives half the assist and driving straight
  // gives none.
  float sliding = driftSpinCurve(std::pow(std::fabs(vp->localVelocity.x), driftSpinExponent));
  TurnLocal({0, (WantedYawRate() - vp->localAngularVel.y) * driftSpinAssist * sliding * groundedFactor, 0});

  // Straightens only with the steering released and above about 7 m/s, the root of 50. An askew of
  // 0.05 is about 3 degrees; from there on it counts as a drift and is left alone.
  if (!straightenAssist || vp->steerInput != 0 || vp->sqrVelMag <= MinForwardVelocityStraightAssist) return;
  float askew = Vec3::Dot(vp->rightDir, rb->Velocity().Normalized());
  if (std::fabs(askew) >= MaxSideVelocityStraightAssist) return;
  TurnLocal({0, driftSpinAssist * askew * ForceStraightAssist * F::Sign(vp->localVelocity.z), 0});
}

void VehicleAssist::PushDrift() {
  Vec3 velocity = vp->localVelocity;
  float pedal = vp->accelAxisIsBrake ? vp->accelInput : vp->accelInput - vp->brakeInput;
  float askew = 1 - std::fabs(Vec3::Dot(vp->forwardDir, rb->Velocity().Normalized()));
  // One factor of 0 cancels the push: no pedal, no sideways speed, or a course along the nose. At
  // 60 degrees of slip askew is 0.5. Braking pushes just as throttle does.
  float push = std::fabs(groundedFactor * driftPush * pedal * velocity.x * askew);
  // The ground's frame looks up, so its x is the vehicle's left: the push goes into the bend and along the heading.
  Push(vp->norm.rotation * Vec3(F::Sign(velocity.x) * push, F::Sign(velocity.z) * push, 0));
}

void VehicleAssist::PressDown() {
  if (vp->groundedWheels == 0 && !applyDownforceInAir) return;
  // applyDownforceInAir also lifts the condition on the ground, where groundedFactor is then
  // ignored.
  float force =
      downforceCurve(std::fabs(vp->localVelocity.z)) * downforce * (applyDownforceInAir ? 1 : groundedFactor);
  bool lifts = invertDownforceInReverse && vp->localVelocity.z < 0;
  PushLocal({0, lifts ? force : -force, 0});
  if (lifts) TurnLocal({force, 0, 0});
}

bool VehicleAssist::LiesOnRoofOrSide() const {
  // The cheap tests come before the rays. At the default rollSpeedThreshold of 0 even a standing
  // vehicle fails here, so rolling over needs a higher setting.
  if (vp->groundedWheels > 0 || vp->velMag >= rollSpeedThreshold || vp->upDot >= 0.8f) return false;
  auto touches = [&](Vec3 direction) {
    return engine::ThePhysics().Raycast(GetNode().Position(), direction, rollCheckDistance,
                                        GlobalControl::groundMaskStatic);
  };
  return rollCheckDistance > 0 && (touches(vp->upDir) || touches(vp->rightDir) || touches(-vp->rightDir));
}

void VehicleAssist::RollOver() {
  rolledOver = LiesOnRoofOrSide();
  if (!rolledOver) return;
  // Steering takes precedence; the automatic roll acts only while the driver does not steer or may
  // not roll it himself.
  if (steerRollOver && vp->steerInput != 0) {
    TurnLocal({0, 0, -vp->steerInput * rollOverForce});
  } else if (autoRollOver) {
    TurnLocal({0, 0, -F::Sign(vp->rightDot) * rollOverForce});
  }
}

}  // namespace vehicles
