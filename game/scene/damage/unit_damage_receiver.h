#pragma once

#include "engine/scene/node.h"
#include "game/scene/damage/i_damage.h"

namespace scene {

// Plain health in whole points. Full again whenever it is switched on, so pooled objects need no care.
class UnitDamageReceiver : public engine::Component, public IDamage {
 public:
  int startingHealth = 100;            // and the most it can have
  engine::Event<engine::Node*> OnHit;  // also when it is immortal

  engine::Node* GetOwnerTransform() override { return &GetNode(); }
  void SetImmortal(bool immortal) override { _isImmortal = immortal; }
  engine::Node* GetLastAttacker() const override { return _lastAttacker.Get(); }
  int GetHealth() const override { return _health; }
  int GetMaxHealth() const override { return startingHealth; }
  float GetHealthPercent() const override;
  bool DoDamage(int amount, engine::Node* attacker, bool criticalHit) override;
  bool IsDead() const override { return _isDead; }
  void ResetHealth() override;
  void RestoreHealth(int value);

  void OnCreated() override { ResetHealth(); }
  void OnEnabled() override { ResetHealth(); }

 private:
  void SetHealth(int64_t value);

  int _health = 0;
  bool _isDead = false, _isImmortal = false;
  engine::Ref<engine::Node> _lastAttacker;
};

}  // namespace scene
