#pragma once
// Lets a skipper be shot at his wheel: a box that follows his hips, on a node of its own below the boat. It is off
// while the player drives. It remembers the kill, and the killer, until the next driver gets in.

#include "engine/scene/component.h"
#include "game/scene/damage/i_damage.h"

namespace engine {
class BoxCollider;
}

namespace vehicles {

class VehicleEnterableView;

class BoatDriverHitbox : public engine::Component, public scene::IDamage {
 public:
  int maxHealth = 60;

  bool IsKilled() const { return _isKilled; }
  static bool WasDriverKilled(const engine::Node* boat, engine::Node*& killer);

  engine::Node* GetOwnerTransform() override { return &GetNode(); }
  void SetImmortal(bool immortal) override { _isImmortal = immortal; }
  engine::Node* GetLastAttacker() const override;
  int GetHealth() const override { return _health; }
  int GetMaxHealth() const override { return maxHealth; }
  float GetHealthPercent() const override { return float(_health) / float(maxHealth); }
  bool DoDamage(int amount, engine::Node* attacker, bool criticalHit) override;
  bool IsDead() const override { return _health < 1; }
  void ResetHealth() override;

  void OnCreated() override;
  void OnLateUpdate() override;
  int UpdateOrder() const override { return 1; }  // after the rig has seated him

 private:
  void OnDriverChanged();
  engine::Node* FindHips() const;

  engine::Ref<VehicleEnterableView> _enterable;
  engine::BoxCollider* _collider = nullptr;
  engine::Ref<engine::Node> _driverHips, _lastAttacker;
  int _health = 0;
  bool _isImmortal = false, _isKilled = false;
};

}  // namespace vehicles
