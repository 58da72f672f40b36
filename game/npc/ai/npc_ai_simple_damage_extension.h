#pragma once
// Beside a brain: its health as the game's IDamage. It reports deaths to the event hub.

#include "engine/scene/component.h"
#include "game/core/base/forward.h"
#include "game/scene/damage/i_damage.h"

namespace player {
class PlayerHandler;
}
namespace scene {
class DamageHandler;
}

namespace npc {

class NpcBrain;

class NpcAiSimpleDamageExtension : public engine::Component, public scene::IDamage {
 public:
  explicit NpcAiSimpleDamageExtension(NpcBrain& brain) : _ai(brain) {}

  engine::Node* GetOwnerTransform() override { return &GetNode(); }
  // Refuses only DoDamage: body areas and other brains still hurt him.
  void SetImmortal(bool immortal) override { _isImmortal = immortal; }
  engine::Node* GetLastAttacker() const override;
  int GetHealth() const override;
  int GetMaxHealth() const override;
  float GetHealthPercent() const override;
  bool DoDamage(int amount, engine::Node* attacker, bool criticalHit) override;
  bool IsDead() const override;
  void ResetHealth() override { OnReset(); }  // the health itself is the brain's

  // Tells the hub that he has died, though he has not.
  void ReportDefeat();

  void OnCreated() override;

 private:
  void OnBrainDeath();
  void OnBrainDamage(int amount);

  NpcBrain& _ai;
  scene::DamageHandler* _damageHandler = nullptr;  // null outside the gameplay scene, as are the next two
  state::EventMachine* _eventMachine = nullptr;
  player::PlayerHandler* _playerHandler = nullptr;
  bool _isImmortal = false;
};

}  // namespace npc
