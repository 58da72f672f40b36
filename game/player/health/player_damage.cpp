#include "game/player/health/player_damage.h"

#include "game/player/health/player_health.h"

namespace player {

PlayerDamage::PlayerDamage(HealthManager& healthManager) : _healthManager(healthManager) {
  healthManager.OnDeath.Add(this, [this] { OnDead(); });
  healthManager.OnDamage.Add(this, [this] { OnDamaged(); });
  healthManager.OnHeal.Add(this, [this] { OnReset(); });
}

int PlayerDamage::GetHealth() const { return _healthManager.Health(); }
int PlayerDamage::GetMaxHealth() const { return _healthManager.maxHealth; }
float PlayerDamage::GetHealthPercent() const {
  return GetMaxHealth() > 0 ? float(GetHealth()) / float(GetMaxHealth()) : 0;
}

bool PlayerDamage::DoDamage(int amount, engine::Node* attacker, bool) {
  if (_isImmortal) return false;
  _lastAttacker = attacker;
  _healthManager.Damage(amount, attacker);
  return true;
}

}  // namespace player
