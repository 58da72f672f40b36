/*
 * Turns two named marks of a weapon's motions into events, drops marks of other names, and plays
 * the draw motion on layer 1 whenever the weapon is enabled.
 */
#include "game/weapons/kit/weapon_animator_events.h"

#include "engine/anim/motion_player.h"
#include "engine/scene/node.h"

namespace weapons {

void WeaponAnimatorEvents::OnCreated() {
  GetNode().Require<engine::MotionPlayer>().OnMark.Add(this, &WeaponAnimatorEvents::OnMark);
}

void WeaponAnimatorEvents::OnEnabled() {
  GetNode().Require<engine::MotionPlayer>().Play("Draw", {.layer = 1});
}

void WeaponAnimatorEvents::OnMark(const std::string& mark) {
  if (mark == "OnAttackStarted") OnAttackStarted();
  if (mark == "OnAttackHit") OnAttackHit();
}

}  // namespace weapons
