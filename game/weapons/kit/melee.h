#pragma once
// Fists, a bat, a pan: one blow for each press, which lands at the mark of its motion.

#include "game/weapons/kit/held_weapon.h"

namespace player {
class PlayerHandler;
}

namespace weapons {

// It reaches out from its node, which stands on the line of sight.
class Melee : public HeldWeapon {
 public:
  static constexpr float MeleeRadius = 1;  // m

  Melee() : HeldWeapon(kHandStates) {}

  void Init(ItemManager& itemManager, const WeaponLinks& links) override;
  void Subscribe() override;
  void Unsubscribe() override;

  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override;

 private:
  void Fire();
  void OnAttackHit();
  bool TryHit(engine::Collider* collider, engine::Vec3 point) const;

  player::PlayerHandler* _playerHandler = nullptr;
  bool _fireMelee = false;  // until its cooldown is over
};

}  // namespace weapons
