#pragma once

#include "engine/scene/component.h"
#include "game/scene/damage/i_damage.h"

namespace player {

class HealthManager;

// The player's health as weapons and blasts know it. Sits on his body, beside the health.
class PlayerDamage : public engine::Component, public scene::IDamage {
 public:
  explicit PlayerDamage(HealthManager& healthManager);

  engine::Node* GetOwnerTransform() override { return &GetNode(); }
  void SetImmortal(bool immortal) override { _isImmortal = immortal; }
  engine::Node* GetLastAttacker() const override { return _lastAttacker.Get(); }
  int GetHealth() const override;
  int GetMaxHealth() const override;
  float GetHealthPercent() const override;
  bool DoDamage(int amount, engine::Node* attacker, bool criticalHit) override;
  bool IsDead() const override { return GetHealth() < 1; }
  void ResetHealth() override { OnReset(); }  // only tells: healing him is the hospital's business

 private:
  HealthManager& _healthManager;
  engine::Ref<engine::Node> _lastAttacker;
  bool _isImmortal = false;
};

}  // namespace player
