#pragma once
// The coin rabbit's body. Every hit is a catch, whoever strikes; it never loses health. Over it bobs a coin.

#include "engine/scene/component.h"
#include "game/scene/damage/i_damage.h"

namespace npc {
class BeastLook;
}

namespace skins {

class RabbitView : public engine::Component, public scene::IDamage {
 public:
  static RabbitView& Create(const npc::BeastLook& look, engine::Vec3 position, const engine::Quat& rotation);

  engine::Event<> OnHitEvent;

  engine::Node* GetOwnerTransform() override { return &GetNode(); }
  void SetImmortal(bool) override {}
  engine::Node* GetLastAttacker() const override { return _lastAttacker.Get(); }
  int GetHealth() const override { return 1; }
  int GetMaxHealth() const override { return 1; }
  float GetHealthPercent() const override { return 1; }
  bool DoDamage(int, engine::Node* attacker, bool) override;
  bool IsDead() const override { return false; }
  void ResetHealth() override {}

 private:
  engine::Ref<engine::Node> _lastAttacker;
};

}  // namespace skins
