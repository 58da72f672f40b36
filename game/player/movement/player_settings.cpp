/*
 * Binds the members of the player's settings to an archive, each under a name in quotes. Four
 * classes are assets of their own and are registered first; the body, walking, jumping and similar
 * groups are plain structs that reach the archive through PlayerRigSettings, which hands each
 * group over under its own name. Units and starting values stand in the header, so a new setting
 * needs a member there and a pair here.
 */
#include "game/player/movement/player_settings.h"

#include "engine/data/archive.h"
#include "game/core/time/worker_settings.h"

// These stand outside the namespace, hence the qualified names.
ENGINE_ASSET(player::RigAnimatorSettings);
ENGINE_ASSET(player::PlayerImmortalSettings);
ENGINE_ASSET(player::PlayerMapLimiterSettings);
ENGINE_ASSET(player::PlayerRigSettings);

namespace player {

// Two mirrored sets, one for getting in and one for getting out, then the effects. The offsets and
// durations start at 0 in the header, so an asset that leaves them unset has no timing of its own.
void RigAnimatorSettings::Fields(engine::Archive& a) {
  a("boardingHeightOffset", boardingHeightOffset)("boardingRiseUpDuration", boardingRiseUpDuration)(
      "boardingFallDownDuration", boardingFallDownDuration)("boardingRigDuration", boardingRigDuration)(
      "unBoardingHeightOffset", unBoardingHeightOffset)("unBoardingRiseUpDuration", unBoardingRiseUpDuration)(
      "unBoardingFallDownDuration", unBoardingFallDownDuration)(
      "unBoardingRigDuration", unBoardingRigDuration)("riseEffect", riseEffect)("popEffect", popEffect);
}
void PlayerImmortalSettings::Fields(engine::Archive& a) { a("worker", worker)("duration", duration); }
void PlayerMapLimiterSettings::Fields(engine::Archive& a) { a("worker", worker)("maxDuration", maxDuration); }

// Gravity is signed, negative being down.
void BodySettings::Fields(engine::Archive& a) {
  a("height", height)("radius", radius)("skinWidth", skinWidth)("slopeLimit", slopeLimit)(
      "stepHeight", stepHeight)("maxHealth", maxHealth)("gravity", gravity);
}
// A walkSpeed is also a limit: PlayerState calls him running once the movement's speed is above
// it.
void WalkingSettings::Fields(engine::Archive& a) {
  a("runSpeed", runSpeed)("walkSpeed", walkSpeed)("strafeSpeed", strafeSpeed)("crouchSpeed", crouchSpeed)(
      "crouchStrafeSpeed", crouchStrafeSpeed)("strafeControl", strafeControl);
}
void JumpSettings::Fields(engine::Archive& a) {
  a("airJumps", airJumps)("jumpVelocity", jumpVelocity)("coyoteTime", coyoteTime)("jumpWhileCrouching",
                                                                                  jumpWhileCrouching);
}
void FallSettings::Fields(engine::Archive& a) {
  a("fallDamage", fallDamage)("fallDamageHeightThreshold", fallDamageHeightThreshold);
}
void CrouchSettings::Fields(engine::Archive& a) {
  a("crouchMode", crouchMode)("crouchingSpeed", crouchingSpeed)("crouchHeight", crouchHeight);
}
void SlideSettings::Fields(engine::Archive& a) {
  a("slidingVelocity", slidingVelocity)("slideDuration", slideDuration)(
      "slidingSpeedThreshold", slidingSpeedThreshold)("timeBetweenSlides", timeBetweenSlides)(
      "endOfSlideCancelsCrouch", endOfSlideCancelsCrouch);
}
void ClimbSettings::Fields(engine::Archive& a) {
  a("climbingSpeed", climbingSpeed)("climbingLayerMask", climbingLayerMask);
}
void HeadbobClip::Fields(engine::Archive& a) {
  a("steps", steps)("height", height)("sway", sway)("pitch", pitch)("roll", roll);
}
void NodClip::Fields(engine::Archive& a) { a("length", length)("height", height)("pitch", pitch); }
// Here "walking" and "running" are head movements, while the same "walking" one level up in the
// rig holds speeds.
void ViewSettings::Fields(engine::Archive& a) {
  a("fieldOfView", fieldOfView)("near", near)("interactDistance", interactDistance)("rayRange", rayRange)(
      "raycastIgnoredLayers", raycastIgnoredLayers)("aimAssistRadius", aimAssistRadius)("walking", walking)(
      "running", running)("jump", jump)("landing", landing)("blendTime", blendTime)("stepSmoothing",
                                                                                    stepSmoothing);
}
// By the defaults, 50 kg coming at 2 m/s make the minimum force of 100, and at 20 m/s the 1000
// that cost maxDamage.
void KnockSettings::Fields(engine::Archive& a) {
  a("maxDamage", maxDamage)("maxDamageForce", maxDamageForce)("minDamageForce", minDamageForce);
  a("damageTimeout", damageTimeout)("exitedVehicleGrace", exitedVehicleGrace);
}

void PlayerRigSettings::Fields(engine::Archive& a) {
  a("body", body)("walking", walking)("jumping", jumping)("falling", falling)("crouching", crouching)(
      "sliding", sliding)("climbing", climbing)("swimming", swimming)("knocks", knocks)("view", view);
}

}  // namespace player
