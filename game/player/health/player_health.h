#pragma once
// The walking player's health.

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "engine/scene/node.h"

namespace player {

class IHealthManager {
 public:
  virtual ~IHealthManager() = default;
  virtual engine::Node* LastAttacker() const = 0;  // null when he is gone
  virtual int Health() const = 0;
  virtual void Damage(int amount, engine::Node* attacker) = 0;
  virtual void Heal() = 0;  // to full
  virtual void Heal(int amount) = 0;
};

class HealthManager : public engine::Component, public IHealthManager {
 public:
  int maxHealth = 100;
  engine::Event<> OnDeath, OnDamage, OnHeal;

  engine::Node* LastAttacker() const override { return _lastAttacker.Get(); }
  int Health() const override { return _health; }

  // A listener of OnDamage that heals prevents the death.
  void Damage(int amount, engine::Node* attacker) override;
  void Heal() override { Heal(maxHealth); }
  void Heal(int amount) override;  // the dead too
  void SetHealth(int amount);      // raises OnHeal, never OnDeath
  bool CanBeDamaged() const { return !_isImmortal && !_isProtected && !_isPaused; }

  void SetImmortal(bool immortal) { _isImmortal = immortal; }
  void SetDamageProtection(bool isProtected) { _isProtected = isProtected; }
  void SetPaused(bool paused) { _isPaused = paused; }
  bool IsImmortal() const { return _isImmortal || _isProtected; }

  void OnCreated() override;

 private:
  int Limited(long long health) const;

  int _health = 0;
  bool _isImmortal = false, _isProtected = false, _isPaused = false;
  engine::Ref<engine::Node> _lastAttacker;
};

}  // namespace player
