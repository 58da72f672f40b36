#pragma once
// Whatever is thrown or launched: one projectile for each press. The magazine fills itself at once.

#include "game/weapons/kit/held_weapon.h"

namespace weapons {

class Throwable;

class Throwing : public HeldWeapon {
 public:
  explicit Throwing(const WeaponStates& states = kHandStates) : HeldWeapon(states) {}
  engine::Ref<Throwable> throwable;

  void Init(ItemManager& itemManager, const WeaponLinks& links) override;
  void Subscribe() override;
  void Unsubscribe() override;

  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override;

 protected:
  virtual void Fire();  // the press
  virtual void TryCharge();
  virtual void Release();  // it leaves the hand
  bool IsReadyToThrow() const;
  void Throw();

 private:
  void UpdateCountText();
  void OnAttackHitEvent();

  bool _fire = false;          // a throw is under way, until its cooldown is over
  bool _awaitsMark = false;    // the shot is spent, but still in the hand
  bool _useFireEvent = false;  // it leaves at the mark of the motion, not at the press
  int _count = -1;             // as the HUD shows it
};

}  // namespace weapons
