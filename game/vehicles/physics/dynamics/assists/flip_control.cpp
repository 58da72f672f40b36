/*
 * Adds up torques on the body in each physics step in which no wheel touches the ground. The
 * inputs spin it; then, as the settings allow, unwanted spin is damped, the body is turned to the
 * ground it will meet, and the nose is lowered along the flight. The last two passes leave an axis
 * alone while an input with power turns it, so they don't fight the player. The flight direction
 * is found first, since the later passes read it.
 */
#include "game/vehicles/physics/dynamics/assists/flip_control.h"

#include "engine/data/archive.h"
#include "engine/engine.h"
#include "game/vehicles/physics/dynamics/global_control.h"

namespace vehicles {

using engine::Clamp01;
using engine::Vec3;

namespace {

// A spin against the input is braked first.
float FlipTorque(float input, float power, float spin) {
  // With power 5 and full input, a spin of -2 is met with 10 instead of the usual 5.
  bool opposes = input != 0 && std::fabs(spin) > 1 && (input * power > 0) != (spin > 0);
  if (opposes) return -std::fabs(power) * spin;
  // Damping fades as the input grows: none at full input, and nothing but damping at zero.
  return input * power - std::fabs(power) * spin * (1 - std::fabs(input));
}

// The stronger the nearer it is to the pose in which it should stop.
float StopTorque(float alignment, float spin) {
  // The exponent falls from 10 at rest to 2 from a spin of 8 on, so a fast spin is braked over a
  // wider range: at an alignment of 0.9 by a factor of 0.81 instead of 0.35. Facing away from the
  // pose, nothing is braked.
  return -spin * 10 * std::pow(Clamp01(alignment), engine::Clamp(10 - std::fabs(spin), 2.0f, 10.0f));
}

}  // namespace

void FlipSettings::Fields(engine::Archive& a) {
  a("disableDuringCrash", disableDuringCrash)("flipPower", flipPower)("freeSpinFlip", freeSpinFlip);
  a("stopFlip", stopFlip)("rotationCorrection", rotationCorrection)("groundCheckDistance",
                                                                    groundCheckDistance);
  a("groundSteepnessLimit", groundSteepnessLimit)("diveFactor", diveFactor);
}

void FlipControl::OnFixedUpdate() {
  if (vp->groundedWheels > 0 || (vp->crashing && disableDuringCrash)) return;
  velDir = engine::Quat::LookRotation(rb->Velocity(), GlobalControl::worldUpDir);
  if (flipPower != Vec3()) Flip();
  if (stopFlip) StopUnwantedSpin();
  if (rotationCorrection != Vec3()) TurnToLand();
  // Grows with speed up to 100 m/s and vanishes once the vehicle lies on its side or roof.
  if (diveFactor > 0) Turn(velDir.Right() * (Clamp01(vp->velMag * 0.01f) * Clamp01(vp->upDot) * diveFactor));
}

void FlipControl::Flip() {
  Vec3 input = Inputs(), spin = vp->localAngularVel;
  if (freeSpinFlip) return TurnLocal(input * flipPower);
  TurnLocal({FlipTorque(input.x, flipPower.x, spin.x), FlipTorque(input.y, flipPower.y, spin.y),
             FlipTorque(input.z, flipPower.z, spin.z)});
}

void FlipControl::StopUnwantedSpin() {
  Vec3 wish = Inputs() * flipPower, spin = vp->localAngularVel, torque;
  // The wish includes the power, so an input on an axis without power still counts as none.
  if (wish.x == 0) torque.x = StopTorque(vp->upDot, spin.x);
  if (wish.y == 0 && vp->sqrVelMag > 5)
    torque.y = StopTorque(Vec3::Dot(vp->forwardDir, velDir.Forward()), spin.y);
  if (wish.z == 0) torque.z = StopTorque(vp->upDot, spin.z);
  TurnLocal(torque);
}

// Looks along the flight, bent down a little, and falls back to world up when the check is off,
// finds nothing, or finds ground steeper than the limit; 0.5 means 60 degrees.
Vec3 FlipControl::LandingNormal() const {
  Vec3 up = GlobalControl::worldUpDir;
  engine::Hit hit;
  bool seesGround = groundCheckDistance > 0 &&
                    engine::ThePhysics().Raycast(GetNode().Position(), rb->Velocity() - up,
                                                 groundCheckDistance, GlobalControl::groundMaskStatic, &hit);
  return seesGround && Vec3::Dot(hit.normal, up) >= groundSteepnessLimit ? hit.normal : up;
}

void FlipControl::TurnToLand() {
  Vec3 normal = LandingNormal(), wish = Inputs() * flipPower, torque;
  float nose = Vec3::Dot(vp->forwardDir, normal), side = Vec3::Dot(vp->rightDir, normal);
  float level = Vec3::Dot(vp->upDir, normal);
  // Strongest with the wheels or the roof square to the ground, zero on its side: a level of 0.5
  // gives 2.5.
  Vec3 damping = vp->localAngularVel * (10 * level * level);
  // Nose and side each weaken the other's correction, so pitch hardly acts while it lies on its
  // side, nor roll while it stands on its nose.
  if (wish.x == 0) torque.x = nose * (1 - std::fabs(side)) * rotationCorrection.x - damping.x;
  if (wish.y == 0 && vp->sqrVelMag > 10) {
    torque.y =
        -std::fabs(level) * Vec3::Dot(vp->forwardDir, velDir.Right()) * rotationCorrection.y - damping.y;
  }
  if (wish.z == 0) torque.z = -(1 - std::fabs(nose)) * side * rotationCorrection.z - damping.z;
  TurnLocal(torque);
}

}  // namespace vehicles
