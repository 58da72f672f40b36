/*
 * Turns inputs and ground contact into torques on the body in each physics step, in two
 * independent ways. VehicleBalance first limits the pitch input, then finds a smoothed direction
 * for the vehicle's up and turns the body towards it. BikeBalance keeps no target between steps
 * and pulls straight towards world up, tilted by the steering. Both do nothing without a grounded
 * wheel. The ground's frame has its y along the heading and its z along the surface normal, which
 * decides the order of components here.
 */
#include "game/vehicles/physics/dynamics/assists/balance.h"

#include "engine/data/archive.h"
#include "game/vehicles/physics/dynamics/f.h"
#include "game/vehicles/physics/dynamics/global_control.h"
#include "game/vehicles/physics/time_master.h"

namespace vehicles {

using engine::Clamp;
using engine::Quat;
using engine::Vec3;

void BalanceSettings::Fields(engine::Archive& a) {
  a("pitchForce", pitchForce)("yawForce", yawForce)("rollForce", rollForce);
  a("leanFactor", leanFactor)("leanSmoothness", leanSmoothness)("slideLeanFactor", slideLeanFactor);
  a("leanRollCurve", leanRollCurve)("leanPitchCurve", leanPitchCurve)("leanYawCurve", leanYawCurve);
  a("endoSpeedThreshold", endoSpeedThreshold)("pitchExponent", pitchExponent);
}

void BikeBalanceSettings::Fields(engine::Archive& a) {
  a("velocityDamping", velocityDamping)("minAdjustFactor", minAdjustFactor)("maxAdjustFactor",
                                                                            maxAdjustFactor);
  a("maxAngle", maxAngle)("minSpeed", minSpeed);
}

void VehicleBalance::OnFixedUpdate() {
  // Above the threshold a positive pitch input, nose down, is cut to 0, while pulling the nose up
  // stays possible.
  float most = vp->velMag > endoSpeedThreshold ? 0 : 1;
  actualPitchInput = vp->wheels.size() == 1 ? 0 : Clamp(vp->pitchInput, -1.0f, most);
  if (vp->groundedWheels == 0 || leanFactor == Vec3()) return;
  FindLean();
  Lean();
}

void VehicleBalance::FindLean() {
  const Quat& ground = vp->norm.rotation;
  Vec3 up = GlobalControl::worldUpDir, normal = vp->wheelNormalAverage;
  // The ground's y is the heading, so the weight is twice the sine of the climb: 0.25 stands
  // halfway between world up and the surface normal, 0.5 (30 degrees) fully on the normal. Riding
  // level across a slope keeps to world up.
  if (Vec3::Dot(normal, up) > 0) normal = Vec3::Lerp(up, normal, 2 * std::fabs(Vec3::Dot(ground.Up(), up)));
  Vec3 upright = ground.Inverse() * normal;

  float mostBySlide = slideLeanFactor * leanFactor.z;
  // Slide and input may cancel out. With both factors for z and slide at 0.5 and 1, sliding at 2
  // m/s gives 0.5; full roll input at 5 m/s takes off 0.25 by the default curve, which leaves
  // 0.25.
  float roll = Clamp(vp->localVelocity.x * slideLeanFactor, -mostBySlide, mostBySlide) -
               leanFactor.z * vp->rollInput * leanRollCurve(std::fabs(vp->localVelocity.z));
  roll = Clamp(roll, -leanFactor.z, leanFactor.z);
  // Without input it is the upright direction; input replaces its sideways part and shortens its
  // part along the normal, so that the vehicle tips further. The power is taken of the absolute
  // value because a negative base with a broken exponent gives NaN.
  targetLean = {
      engine::Lerp(upright.x, roll, F::MaxAbsAb(vp->steerInput, vp->rollInput)),
      leanFactor.x * F::Sign(actualPitchInput) * std::pow(std::fabs(actualPitchInput), pitchExponent),
      upright.z * (1 - F::MaxAbsAb(actualPitchInput * leanFactor.x, vp->rollInput * leanFactor.z))};
  targetLeanActual =
      Vec3::Lerp(targetLeanActual, ground * targetLean, (1 - leanSmoothness) * TimeMaster::StepRate())
          .Normalized();
}

void VehicleBalance::Lean() {
  const Quat& ground = vp->norm.rotation;
  float pitch = -(20 * Vec3::Dot(vp->forwardDir, targetLeanActual) - vp->localAngularVel.x) * pitchForce;
  // A single wheel has its pitch input held at 0, where the default curve is 0 too and would take
  // away all its pitch torque.
  if (vp->wheels.size() != 1) pitch *= leanPitchCurve(std::fabs(actualPitchInput));
  float roll = (-20 * Vec3::Dot(vp->rightDir, targetLeanActual) - vp->localAngularVel.z) * rollForce;
  float yaw = 0;
  if (vp->groundedWheels == 1) {  // no second wheel steers it
    float missing = vp->steerInput * leanFactor.y - Vec3::Dot(rb->AngularVelocity(), ground.Forward());
    // The added 1 still brakes the spin when nobody steers and the default curve gives 0: a spin
    // of 0.5 then yields -0.5.
    yaw = missing * (yawForce * leanYawCurve(std::fabs(vp->steerInput)) + (leanFactor.y > 0 ? 1 : 0));
  }
  Turn(ground * Vec3(pitch, roll, yaw));
}

void BikeBalance::OnFixedUpdate() {
  if (rb->IsKinematic() || vp->groundedWheels == 0) return;
  // Slowly it leans out of the bend, as one pushes a bike round; at speed into it.
  float side = 1 - 2 * engine::Clamp01(vp->sqrVelMag / minSpeed);
  // Only the sign of side counts, so the lean has its full angle either way and changes over at
  // half of minSpeed: 30 (m/s)², about 5.5 m/s.
  Quat lean = Quat::AngleAxis(vp->steerInput * maxAngle * F::SignOrZero(side), vp->norm.rotation.Up());
  Vec3 up = GetNode().Up(), wanted = lean.Up();
  // Weaker the more it is steered: with the defaults 1.5 straight ahead, 1.3 at half steering and
  // 0.8 at full.
  float strength = Clamp(minAdjustFactor + 1 - std::fabs(vp->steerInput), minAdjustFactor, maxAdjustFactor);
  Turn(Vec3::Cross(up, wanted).Normalized() * (strength * Vec3::Angle(up, wanted)));
  rb->SetAngularVelocity(rb->AngularVelocity() * velocityDamping);
}

}  // namespace vehicles
