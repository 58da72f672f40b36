/*
 * Damage and healing share one clamped setter that also decides death, so number and flag agree;
 * OnHit fires before the change, OnDamaged and OnDead after it.
 */
#include "game/scene/damage/unit_damage_receiver.h"

#include <algorithm>

namespace scene {

void UnitDamageReceiver::SetHealth(int64_t value) {
  _health = int(std::clamp<int64_t>(value, 0, INT32_MAX));
  _isDead = _health < 1;
}

void UnitDamageReceiver::ResetHealth() {
  _health = startingHealth;
  _isDead = false;
  OnReset();
}

bool UnitDamageReceiver::DoDamage(int amount, engine::Node* attacker, bool) {
  if (_isDead) return false;
  OnHit(attacker);
  if (_isImmortal) return false;
  _lastAttacker = attacker;
  // Widened to 64 bits first, so that an extreme amount cannot overflow before the clamp.
  SetHealth(int64_t(_health) - amount);
  OnDamaged();
  if (_isDead) OnDead();
  return true;
}

void UnitDamageReceiver::RestoreHealth(int value) {
  SetHealth(std::min(value, startingHealth));
  OnReset();
  if (_isDead) OnDead();
}

float UnitDamageReceiver::GetHealthPercent() const {
  return startingHealth > 0 ? float(_health) / float(startingHealth) : 0;
}

}  // namespace scene
