// From the drive and the brakes to a wheel's speed, from that to its slip, and from the slip to a force.

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/vehicles/physics/dynamics/f.h"
#include "game/vehicles/physics/dynamics/global_control.h"
#include "game/vehicles/physics/dynamics/vehicle_parent.h"
#include "game/vehicles/physics/dynamics/wheels/suspension.h"
#include "game/vehicles/physics/dynamics/wheels/wheel.h"

namespace vehicles {

using engine::Clamp01;
using engine::Lerp;
using engine::Vec3;

void Wheel::GetRawRPM() {
  const Suspension& spring = *SuspensionParent;
  if (Grounded) {
    // 50 times speed over radius: -7 m/s along the wheel's x at radius 0.35 gives 1000 where
    // flippedSideFactor is 1.
    RawRpm = ContactPoint.relativeVelocity.x / ActualRadius * -50 * spring.flippedSideFactor;
    return;
  }
  float pull = _actualTorque + spring.brakeForce * Vp->brakeInput + _actualEbrake;
  // No ground sets the speed in the air, so it drifts towards the target; with no torque and no
  // brakes it stays as it is.
  RawRpm = Lerp(RawRpm, _actualTargetRpm, pull * engine::TheClock().TimeScale());
}

void Wheel::ApplyDrive() {
  const Suspension& spring = *SuspensionParent;
  // Zero speed over moving ground shows up as slip, so a jammed wheel drags.
  if (spring.jammed) {
    _currentRpm = TargetDrive->feedbackRPM = 0;
    return;
  }
  // While it rolls backwards the throttle is the brake.
  float speed = spring.skidSteerBrake ? Vp->localAngularVel.y : Vp->localVelocity.z;
  float brake =
      spring.brakeForce * (Vp->brakeIsReverse && speed <= 0 ? Clamp01(Vp->accelInput) : Vp->brakeInput);
  if (F::IsZero(_actualTorque)) brake += axleFriction * 0.1f;
  // Burnout releases the brake of a wheel whose drive turns; at 1 nothing of it is left.
  if (TargetDrive->rpm != 0) brake *= 1 - Vp->burnout;

  bool isUndriven =
      (F::IsZero(_actualTorque) && std::fabs(_actualTargetRpm) < 0.01f) || F::IsZero(_actualTargetRpm);
  // With neither drive nor brake the torque skips the curve, since a curve that isn't zero at zero
  // would slow a free wheel.
  bool rollsFree = isUndriven && brake + _actualEbrake <= 0;
  auto shaped = [&](float torque) { return rollsFree ? torque : EvaluateTorque(torque); };
  // Torque counts twice, for the speed wanted and for how far the wheel gets there. RawRpm 400,
  // target 1000, torque 0.5, a straight curve and no brakes: wanted is 700, the result 550. A full
  // brake makes wanted 0 and locks the wheel.
  float wanted = Lerp(RawRpm, _actualTargetRpm, shaped(_actualTorque));
  wanted = Lerp(wanted, 0, std::max(brake, _actualEbrake));
  _currentRpm = Lerp(RawRpm, wanted, shaped(_actualEbrake + brake + _actualTorque));
  TargetDrive->feedbackRPM = Lerp(_currentRpm, RawRpm, feedbackRpmBias);
}

float Wheel::EvaluateTorque(float torque) const {
  // The faster the wheel rolls in the target's direction, the less the curve counts: at 500 with a
  // limit of 1000, curve and plain torque share equally. An infinite limit leaves the curve alone.
  return Lerp(rpmBiasCurve(torque), torque, RawRpm / (F::Sign(_actualTargetRpm) * rpmBiasCurveLimit));
}

void Wheel::GetSlip() {
  // The example of 400 against 550 gives -1.5 at stretch 1. Drive and braking give opposite signs
  // when rolling forwards.
  ForwardSlip = Grounded ? (RawRpm - _currentRpm) * 0.01f / forwardCurveStretch : 0;
  SidewaysSlip = Grounded ? ContactPoint.relativeVelocity.z * 0.1f / sidewaysCurveStretch : 0;
}

bool Wheel::IsBurningOut() const {
  return Vp->burnout > 0 && TargetDrive->rpm != 0 && _actualEbrake == 0 && Grounded;
}

void Wheel::ApplyFriction() {
  if (!Grounded) return;
  const Suspension& spring = *SuspensionParent;
  using enum SlipDependenceMode;
  // In the default mode, sideways, forward slip 0.3 and sideways slip 0.5 look up 0.3 along and
  // 0.2 across.
  float along = ForwardSlip - (slipDependence == dependent || slipDependence == forward ? SidewaysSlip : 0);
  float across = SidewaysSlip - (slipDependence == dependent || slipDependence == sideways ? ForwardSlip : 0);

  // Sliding one way costs grip in the other.
  float push = Clamp01(forwardSlipDependence - std::min(std::fabs(SidewaysSlip), 1.0f));
  push *= forwardFrictionCurve(std::fabs(along)) * (popped ? forwardRimFriction : forwardFriction);
  // A dependence of 2 costs nothing, as the slip is capped at 1; with 1, a forward slip of 0.4
  // leaves 0.6 of the hold.
  float hold = Clamp01(sidewaysSlipDependence - std::min(std::fabs(ForwardSlip), 1.0f));
  hold *= sidewaysFrictionCurve(std::fabs(across)) * (popped ? sidewaysRimFriction : sidewaysFriction);
  hold *= normalFrictionCurve(Clamp01(Vec3::Dot(ContactPoint.normal, GlobalControl::worldUpDir)));
  if (IsBurningOut()) hold *= (1 - Vp->burnout) * (1 - std::fabs(Vp->accelInput));
  // The curves saw sizes without sign, so the direction comes back here; no slip gives no force.
  Vec3 force(push * F::SignOrZero(ForwardSlip) * spring.flippedSideFactor, 0,
             -hold * F::SignOrZero(SidewaysSlip));

  // Grows as the spring shortens, and fades to 0 below 0.1 m/s along forwardDir. Compression 0.4
  // at full speed gives 0.6, and a factor of 0.5 then scales the force by 0.8.
  float load =
      (1 - spring.compression) * std::min(std::fabs(Vec3::Dot(_localVel, spring.forwardDir)) * 10, 1.0f);
  float scale = engine::LerpUnclamped(1, load, compressionFrictionFactor) * ContactPoint.surfaceFriction;
  // frictionSmoothness is the share of the last step's force that is kept, so 1 would freeze the
  // force.
  _frictionForce = Vec3::Lerp(_frictionForce, GetNode().Rotation() * force * scale, 1 - frictionSmoothness);
  _rb->AddForceAtPosition(_frictionForce, ForceApplicationPoint, Vp->wheelForceMode);
  if (engine::RigidBody* ground = ContactPoint.col ? ContactPoint.col->AttachedBody() : nullptr) {
    // The ground's body gets the opposite push.
    ground->AddForceAtPosition(-_frictionForce, ContactPoint.point, Vp->wheelForceMode);
  }
}

// Steering in a burnout turns the vehicle on the spot.
void Wheel::ApplyBurnoutSpin() {
  const Suspension& spring = *SuspensionParent;
  // Full steering, burnoutSpin 2, speed 1000 and torque 0.5 give 1 before burnout and grip scale
  // it.
  float spin = Vp->steerInput * Vp->burnoutSpin * _currentRpm * TargetDrive->torque * 0.001f;
  spin *= Vp->burnout * (popped ? 0.5f : 1) * ContactPoint.surfaceFriction;
  _rb->AddForceAtPosition(spring.forwardDir * (-spring.flippedSideFactor * spin), spring.maxCompressPoint,
                          Vp->wheelForceMode);
}

}  // namespace vehicles
