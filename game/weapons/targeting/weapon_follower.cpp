/*
 * Moves a weapon and an aim node towards a point or back to the pose they had first, which
 * RememberRest stores once before FollowTarget can change it.
 */
#include "game/weapons/targeting/weapon_follower.h"

#include <utility>

#include "engine/base/clock.h"
#include "engine/engine.h"

namespace weapons {

using engine::Quat;
using engine::Vec3;

constexpr float kAligned = 10;  // degrees

void WeaponFollower::RememberRest() {
  if (std::exchange(_knowsRest, true)) return;
  if (weapon) _restRotation = weapon->LocalRotation();
  if (target) _restPosition = target->LocalPosition();
}

void WeaponFollower::FollowTarget(Vec3 point) {
  RememberRest();
  // A frame of 0.02 seconds covers a tenth of the remaining turn; the clamp keeps one longer than
  // 0.2 seconds from overshooting.
  float share = engine::Clamp01(engine::TheClock().DeltaTime() * rotationSpeed);
  if (point.SqrLength() < 1e-10f) {
    if (weapon) weapon->SetLocalRotation(Quat::Slerp(weapon->LocalRotation(), _restRotation, share));
    if (target) target->SetLocalPosition(_restPosition);
  } else {
    if (weapon) Turn(point, share);
    if (target) target->SetPosition(point);
  }
}

void WeaponFollower::Turn(Vec3 point, float share) {
  Vec3 direction = (point - weapon->Position()).Normalized();
  // Flat drops the height, so the weapon stays level unless aimVertically is set.
  Quat wanted = Quat::LookRotation(aimVertically ? direction : direction.Flat());
  weapon->SetRotation(Quat::Slerp(weapon->Rotation(), wanted, share));
  HasWeaponAlignedWithTarget = Quat::Angle(wanted, weapon->Rotation()) <= kAligned;
}

}  // namespace weapons
