/*
 * Runs fights and flights one update at a time. A fight draws its character at the start: fists or
 * gun and, for an attack he begins himself, whether it is short and how much harm is enough. Each
 * `OnUpdate` then goes through its reasons to end, and if none applies passes the target to
 * `KeepAttacking`, which gives a new order only when needed. Fleeing works alike, with `FleeFrom`
 * renewing the goal from time to time. The `OnStart` methods call their base first and then fetch
 * the target, whose reference is tested before use.
 */
#include "game/npc/proactive/behavior/combat_actions.h"

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/npc/brain/npc_brain.h"
#include "game/scene/damage/i_damage.h"

namespace npc {

using engine::TheRandom;
using Status = engine::TaskStatus;

namespace {

// Null when no attacker is known; `ActionFightBackNpc` then fails on its first update.
NpcBrain* LastAttackerOf(const Proactive& role) {
  engine::Node* attacker = role.GetLastNpcAttacker();
  return attacker ? attacker->GetComponent<NpcBrain>() : nullptr;
}

}  // namespace

void ActionFight::OnStart() {
  ActionAbstract::OnStart();
  _isMeleeAttack = TheRandom().Chance(AttackMeleeChance);
}

Status ActionFight::KeepAttacking(Node& target) {
  // An attack already under way on this target is left to run; the order is given again only when
  // he has stopped or the target has changed.
  if (Npc.IsAttacking() && Npc.GetTarget() == &target) return Status::Continue;
  // Without a gun he uses his fists, even if the roll was for shooting.
  if (_isMeleeAttack || !Npc.HasRangedWeapon()) {
    Npc.AttackMelee(target);
  } else {
    Npc.AttackRanged(target);
  }
  return Status::Continue;
}

bool ActionFight::CanBeFought(const NpcBrain* brain) { return IsUpAndAbout(brain) && !brain->ignoresDamage; }

// --- attacks ---

void ActionAttack::OnStart() {
  ActionFight::OnStart();
  _isShortAttack = TheRandom().Chance(ShortAttackChance);
  // The + 1 lets `MaxAttackHealthDelta` itself be drawn. If the target starts at 100 and 20 is
  // drawn, a short attack is done at 80 or below.
  _healthDelta = TheRandom().Range(MinAttackHealthDelta, MaxAttackHealthDelta + 1);
}

void ActionAttackPlayer::OnStart() {
  ActionAttack::OnStart();
  // Stamped at the start, not the end, so the cooldown already runs during the attack and holds
  // back others who ask the same blackboard.
  Blackboard.SetLastAttackTime();
  _targetHealth = Blackboard.GetPlayerHealth();
  Npc.GetUnit()->PlayNegativeReactionSound();  // the player hears him coming
}

Status ActionAttackPlayer::OnUpdate() {
  if (IsActionTimeFinished()) return Status::Success;
  if (!Npc.IsNpcDamageExpired()) return Status::Failure;  // he has somebody else to answer
  if (Npc.IsDead() || Blackboard.IsPlayerDead()) return Status::Success;
  const int health = Blackboard.GetPlayerHealth();
  const bool hasTroubleEnough = Blackboard.IsPlayerWanted() || health <= MinPlayerHealth;
  // The same exception as in `CanAttackPlayer`: being wanted or weak ends the attack only while
  // the player is on foot.
  if (hasTroubleEnough && !Blackboard.IsPlayerDriver()) return Status::Success;
  if (HasDoneEnough(health) || IsOutOfReach(Player())) return Status::Success;
  return KeepAttacking(Player());
}

void ActionAttackNpc::OnStart() {
  ActionAttack::OnStart();
  // If nobody is found, `_ai` stays empty and the update fails before it reads `_targetHealth`.
  _ai = ClaimNearestNpc(MaxAttackDistance);
  if (_ai) _targetHealth = _ai->currentHealth;
}

Status ActionAttackNpc::OnUpdate() {
  if (_ai.IsEmpty()) return Status::Failure;
  if (IsActionTimeFinished()) return Status::Success;
  if (Npc.IsDead() || !CanBeFought(_ai.Get()) || IsOutOfReach(_ai->GetNode())) return Status::Failure;
  if (HasDoneEnough(_ai->currentHealth)) return Status::Success;
  return KeepAttacking(_ai->GetNode());
}

void ActionAttackVehicle::OnStart() {
  ActionAttack::OnStart();
  // Searched around the player, whereas `IsOutOfReach` measures from the attacker. Claimed
  // vehicles are accepted too, so several may attack the same one.
  _target = Blackboard.GetNearestVehicle(Player().Position(), MaxAttackDistance, false);
  _damage = _target ? _target->GetComponent<scene::IDamage>() : nullptr;
  if (_damage) _targetHealth = _damage->GetHealth();
}

Status ActionAttackVehicle::OnUpdate() {
  if (!_target || !_damage || _damage->IsDead() || !_target->IsActive()) return Status::Failure;
  if (IsActionTimeFinished() || Npc.IsDead() || IsDamaged()) return Status::Success;
  if (IsOutOfReach(*_target) || HasDoneEnough(_damage->GetHealth())) return Status::Success;
  return KeepAttacking(*_target);
}

// --- fighting back ---

Status ActionFightBackPlayer::OnUpdate() {
  if (IsActionTimeFinished() || Npc.IsDead()) return Status::Success;
  // He fights back only as long as the player's blow counts as recent.
  if (Blackboard.IsPlayerDead() || Npc.IsPlayerDamageExpired()) return Status::Failure;
  if (Npc.Distance(Player().Position()) > MaxDistance) return Status::Failure;
  return KeepAttacking(Player());
}

void ActionFightBackNpc::OnStart() {
  ActionFight::OnStart();
  _ai = LastAttackerOf(Npc);
}

Status ActionFightBackNpc::OnUpdate() {
  if (_ai.IsEmpty()) return Status::Failure;
  if (IsActionTimeFinished() || Npc.IsDead()) return Status::Success;
  if (!CanBeFought(_ai.Get()) || Npc.IsNpcDamageExpired()) return Status::Failure;
  if (Npc.Distance(_ai->GetNode().Position()) > MaxDistance) return Status::Failure;
  return KeepAttacking(_ai->GetNode());
}

// --- fleeing ---

Status ActionFlee::FleeFrom(Vec3 danger, bool isDamageExpired) {
  // Distance alone is not enough: while the damage is fresh he keeps running, however far he has
  // come.
  if (Npc.IsDead() || (isDamageExpired && Npc.Distance(danger) > MaxDistance)) return Status::Success;
  const bool isOnHisWay = Npc.GetState() == ProactiveState::Fleeing && !Npc.IsReachedDestination();
  // A goal is kept until he arrives, leaves the fleeing state or the refresh is due; between
  // refreshes he merely jumps.
  if (isOnHisWay && _nextRefreshTime > Blackboard::Time) {
    Npc.Jump();
    return Status::Continue;
  }
  _nextRefreshTime = Blackboard::Time + RefreshTime;
  // Wherever the mesh moves his goal, and though he stops a step before it, he must be far enough there.
  constexpr float kBeyond = Blackboard::MaxPositionError + 2 * Blackboard::MoveStoppingDistance;
  const Vec3 away = (Npc.GetPosition() - danger).Flat().Normalized();
  // The goal is counted from the danger, not from himself. With `MaxDistance` 30, an error of 2
  // and a stopping distance of 0.5 it lies 33 away; moved back by 2 and stopped 0.5 short, he
  // still stands at 30.5, beyond the limit.
  Npc.Flee(Blackboard.GetNavMeshPosition(danger + away * (MaxDistance + kBeyond)));
  return Status::Continue;
}

Status ActionFleePlayer::OnUpdate() {
  if (Blackboard.IsPlayerDead()) return Status::Success;
  return FleeFrom(Player().Position(), Npc.IsPlayerDamageExpired());
}

void ActionFleeNpc::OnStart() {
  ActionFlee::OnStart();
  _ai = LastAttackerOf(Npc);
}

Status ActionFleeNpc::OnUpdate() {
  // This test also has to catch an empty `_ai`, because the next line goes through it.
  if (!IsUpAndAbout(_ai.Get())) return Status::Failure;
  return FleeFrom(_ai->GetNode().Position(), Npc.IsNpcDamageExpired());
}

}  // namespace npc
