#include "game/npc/ai/npc_ai_simple_damage_extension.h"

#include "game/npc/brain/npc_brain.h"
#include "game/npc/units/unit_data.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/damage_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"

namespace npc {

void NpcAiSimpleDamageExtension::OnCreated() {
  if (auto* game = scene::GamePlayHandler::Instance) {
    _damageHandler = game->DamageHandler;
    _eventMachine = game->EventMachine;
    _playerHandler = game->PlayerHandler;
  }
  _ai.OnDeath.Add(this, &NpcAiSimpleDamageExtension::OnBrainDeath);
  _ai.OnDamage.Add(this, &NpcAiSimpleDamageExtension::OnBrainDamage);
  _ai.OnEnabledEvent.Add(this, &NpcAiSimpleDamageExtension::ResetHealth);
}

engine::Node* NpcAiSimpleDamageExtension::GetLastAttacker() const { return _ai.LastAttacker(); }
int NpcAiSimpleDamageExtension::GetHealth() const { return _ai.currentHealth; }
int NpcAiSimpleDamageExtension::GetMaxHealth() const { return _ai.startingHealth; }
bool NpcAiSimpleDamageExtension::IsDead() const { return _ai.IsDead(); }

float NpcAiSimpleDamageExtension::GetHealthPercent() const {
  return _ai.startingHealth > 0 ? float(_ai.currentHealth) / float(_ai.startingHealth) : 0;
}

bool NpcAiSimpleDamageExtension::DoDamage(int amount, engine::Node* attacker, bool criticalHit) {
  if (_isImmortal || !attacker) return false;
  scene::DamageHandler::Attacker who{TargetType::None, attacker};
  if (_damageHandler) who = _damageHandler->GetAttacker(attacker);
  _ai.Damage(amount, who.kind, who.node, 0, criticalHit);
  return true;
}

void NpcAiSimpleDamageExtension::ReportDefeat() {
  if (!_eventMachine) return;
  auto* unit = GetNode().GetInParents<UnitData>();
  _eventMachine->FireNpcDied(_playerHandler->IsRelatesToPlayer(_ai.LastAttacker()),
                             unit ? unit->Settings() : nullptr, GetNode().Position());
}

void NpcAiSimpleDamageExtension::OnBrainDeath() {
  OnDead();
  ReportDefeat();
}

void NpcAiSimpleDamageExtension::OnBrainDamage(int) {
  if (_ai.isInvulnerable) _ai.currentHealth = _ai.startingHealth;
  OnDamaged();
}

}  // namespace npc
