/*
 * Turns the modes that a controller picks into commands to the unit. Each mode setter stores the
 * new mode with std::exchange and compares the old one, so a repeated call costs nothing, except
 * that a basic attack is also renewed when the unit's target has changed. The modes build on one
 * another's helpers: ClearState gives a common starting point, Enrage adds aggression, and Attack
 * adds movement and a target.
 */
#include "game/npc/roles/scripted/monster_roles.h"

#include "game/npc/brain/npc_brain.h"
#include "game/npc/units/human_bot_unit.h"

namespace npc {

using engine::Node;
using engine::Vec3;

namespace {
constexpr int kUntilStopped = -1;  // seconds of a turn
constexpr int kRoar = 0;
}  // namespace

// The unit must have its brain by now; only StopListening() allows for one that is gone.
Monster::Monster(HumanBotUnit& unit) : _unit(unit) {
  unit.Brain()->OnDamage.Add(this, &Monster::InvokeDamaged);
  unit.Brain()->OnDeath.Add(this, &Monster::InvokeDied);
}

// A monster that dies and is then disposed of comes through here twice.
void Monster::StopListening() {
  NpcBrain* brain = _unit ? _unit->Brain() : nullptr;
  if (!brain) return;
  brain->OnDamage.Remove(this, &Monster::InvokeDamaged);
  brain->OnDeath.Remove(this, &Monster::InvokeDied);
}

void Monster::InvokeDied() {
  _unit->HideOnMap();
  // Listening ends before the event goes out, so no handler can cause a second report from this
  // unit.
  StopListening();
  OnDiedEvent(Position());
}

Vec3 Monster::Position() const { return _unit->Position(); }
Node* Monster::Model() const { return _unit->Model(); }
Puppet* Monster::Puppet() const { return _unit->Puppet(); }

void Monster::ClearState() {
  _unit->SetLookAtState(true);
  _unit->StopReactionsOnPlayer();
  _unit->StopRotateTowards();
  _unit->DeactivateCombatState();
  _unit->SetWeaponTypeSwitcher(WeaponType::Both);
  _unit->SetDefaultMovementType(MovementState::Run);
  // Makes it close in and strike even if it carries a gun.
  _unit->SetWeaponMeleeMode();
  _unit->SetStoppingDistance(StoppingDistance);
}

void Monster::Enrage() {
  ClearState();
  _unit->SetConfidence(Confidence::Foolhardy);
  _unit->SetBehaviour(Behaviour::Aggressive);
}

void Monster::Attack(Node* target) {
  Enrage();
  // CastAttack() may have stopped it before.
  _unit->ResumeMovement();
  _unit->OverrideCombatTarget(target);
  _unit->SetStoppingDistance(StoppingDistance);
}

// --- an invader ---

void MonsterInvader::Init(int currentHealth, int maxHealth, Vec3 wanderPosition) {
  _unit->DeactivateOptimization();
  _unit->SetDynamicWanderPosition(wanderPosition);
  _unit->SetHealth(maxHealth, currentHealth);
}

void MonsterInvader::SetWanderState(Vec3 position) {
  // The position counts only on entering the mode; a new one given while it wanders is ignored.
  if (std::exchange(_monsterState, MonsterState::Wander) == MonsterState::Wander) return;
  Enrage();
  _unit->SetDynamicWanderPosition(position);
  _unit->SetWanderDynamic();
}

void MonsterInvader::SetBasicAttackState(Node* target) {
  bool attacks = std::exchange(_monsterState, MonsterState::BasicAttack) == MonsterState::BasicAttack;
  // If the unit has turned to somebody else by itself, the next call brings it back to the target.
  if (!attacks || _unit->CurrentTarget() != target) Attack(target);
}

void MonsterInvader::SetSpecialAttackState(Node* target) {
  if (std::exchange(_monsterState, MonsterState::SpecialAttack) == MonsterState::SpecialAttack) return;
  Enrage();
  _unit->RotateTowards(target, kUntilStopped);
}

void MonsterInvader::CastAttack(Node* target) {
  // Leaves the mode alone and has no guard, so every call acts. The turning lasts until
  // StopRotateTowards() or a change of mode that clears the state.
  _unit->RotateTowards(target, kUntilStopped);
  StopMovement();
}

void MonsterInvader::StopMovement() { _unit->StopMovement(); }
void MonsterInvader::StopRotateTowards() { _unit->StopRotateTowards(); }
void MonsterInvader::PlayEmote() { _unit->PlayEmoteAnimation(kRoar); }

// --- the Verity boss ---

void VerityMonster::Init(int currentHealth, int maxHealth) {
  _unit->DeactivateOptimization();
  _unit->SetHealth(maxHealth, currentHealth);
  // The mode starts as None, so this first call passes the guard and its commands are sent.
  SetIdleState();
}

void VerityMonster::SetIdleState() {
  if (std::exchange(_monsterState, MonsterState::Idle) == MonsterState::Idle) return;
  ClearState();
  _unit->SetBehaviour(Behaviour::Passive);
  _unit->SetWanderStationary();
}

void VerityMonster::SetBasicAttackState(Node* target) {
  bool attacks = std::exchange(_monsterState, MonsterState::BasicAttack) == MonsterState::BasicAttack;
  if (!attacks || _unit->CurrentTarget() != target) Attack(target);
}

void VerityMonster::SetReturnToSpawnState() {
  if (std::exchange(_monsterState, MonsterState::ReturnToSpawn) == MonsterState::ReturnToSpawn) return;
  Enrage();
  // Has to follow Enrage(), which sets 2.5 m again.
  _unit->SetStoppingDistance(1);  // right there, where he calms down
  _unit->SetMovementType(MovementState::Run);
  _unit->SetDestinationPosition(_spawnPosition);
  _unit->ResumeMovement();
}

}  // namespace npc
