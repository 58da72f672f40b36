#include "game/player/health/player_health.h"

#include <algorithm>

namespace player {

int HealthManager::Limited(long long health) const {
  return int(std::clamp<long long>(health, 0, std::max(maxHealth, 0)));
}

void HealthManager::OnCreated() {
  if (_health < 1) _health = std::max(maxHealth, 0);
}

void HealthManager::Damage(int amount, engine::Node* attacker) {
  if (_health < 1 || !CanBeDamaged()) return;
  _lastAttacker = attacker;
  _health = Limited((long long)_health - amount);
  OnDamage();
  if (_health <= 0) OnDeath();
}

void HealthManager::Heal(int amount) {
  _health = Limited((long long)_health + amount);
  OnHeal();
}

void HealthManager::SetHealth(int amount) {
  _health = Limited(amount);
  OnHeal();
}

}  // namespace player
