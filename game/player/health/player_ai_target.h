#pragma once
// What others aim at and hit when they mean the player. It goes along with whatever he is at the moment (his
// body, his ragdoll, his vehicle) and passes the damage on. While its node is off, nobody can find him.
// It has no collider, or blasts would hurt him twice.

#include "engine/scene/component.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/damage/i_target_position_modifier.h"

namespace player {

// Its events are never raised: to hear of his wounds, listen to his PlayerDamage.
class PlayerAITarget : public engine::Component,
                       public scene::ITargetPositionModifier,
                       public scene::IDamage {
 public:
  void SetTarget(engine::Node* target) { _target = target; }
  engine::Node* GetTarget() const { return _target.Get(); }
  void SetModifier(scene::ITargetPositionModifier* modifier) { _modifier = modifier; }
  void SetDamage(scene::IDamage* damage) { _damage = damage; }              // takes the hits
  void SetPlayerDamage(scene::IDamage* damage) { _playerDamage = damage; }  // his own health

  bool IsAlive() const override { return true; }
  engine::Vec3 GetHeightPositionModifier() const override;
  engine::Vec3 GetTargetPosition(engine::Vec3 viewPoint) const override;

  engine::Node* GetOwnerTransform() override { return &GetNode(); }
  void SetImmortal(bool immortal) override { _playerDamage->SetImmortal(immortal); }
  int GetHealth() const override { return _playerDamage->GetHealth(); }
  int GetMaxHealth() const override { return _playerDamage->GetMaxHealth(); }
  float GetHealthPercent() const override { return _playerDamage->GetHealthPercent(); }
  bool IsDead() const override { return _playerDamage->IsDead(); }
  bool DoDamage(int amount, engine::Node* attacker, bool criticalHit) override;
  // These two throw InvalidOperation.
  engine::Node* GetLastAttacker() const override;
  void ResetHealth() override;

  void OnEnabled() override { OnUpdate(); }
  void OnUpdate() override;
  int UpdateOrder() const override { return -20; }  // after the player has moved, before anybody aims

 private:
  bool HasModifier() const { return _modifier && _modifier->IsAlive(); }

  engine::Ref<scene::ITargetPositionModifier> _modifier;
  engine::Ref<scene::IDamage> _damage, _playerDamage;
  engine::Ref<engine::Node> _target;
};

}  // namespace player
