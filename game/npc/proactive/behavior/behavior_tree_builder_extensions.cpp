/*
 * Turns the tuning numbers and a person's own attack limits into branches of his tree. Each branch
 * is a sequence: Begin opens it and makes the action, the guards follow in the order in which they
 * are to be asked, and End adds the action last and closes it. The first guard that refuses ends
 * the attempt, and those behind it are not asked. The tree outlives this helper, so its conditions
 * are bound to the blackboard and the person, not to the helper.
 */
#include "game/npc/proactive/behavior/behavior_tree_builder_extensions.h"

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/npc/proactive/behavior/action_treasure_hunt.h"
#include "game/npc/proactive/behavior/combat_actions.h"
#include "game/npc/proactive/behavior/conditions.h"
#include "game/npc/proactive/behavior/pastime_actions.h"

namespace npc {

using engine::TheRandom;
using std::make_unique;
using Branches = BehaviorTreeBuilderExtensions;
using T = BehaviorTuning;

// The action is made before its guards although it is added after them, because the cooldown needs
// a reference to it. A Begin must be followed by End, or the sequence stays open and the next
// branch lands inside it. Durations left at 0 mean a run without a time limit.
template <class Action>
std::unique_ptr<Action> Branches::Begin(const char* name, float minDuration, float maxDuration) {
  _builder.Sequence(name);
  auto action = make_unique<Action>(_blackboard, _npc);
  action->MinActionDuration = minDuration, action->MaxActionDuration = maxDuration;
  return action;
}

void Branches::HasSlot(bool (Blackboard::*has)() const) {
  // _blackboard is a reference, so its address is that of the shared blackboard, which has to
  // outlive the tree. It is asked whenever the condition runs, not while the tree is built.
  _builder.Condition("Has slot", std::bind_front(has, &_blackboard));
}

void Branches::IsPlayerAlive() {
  _builder.Condition("Is player alive", std::bind_front(&Blackboard::IsPlayerAlive, &_blackboard));
}

// The reference to the action stays valid after End, which moves the owning pointer and not the
// object.
void Branches::Cooldown(const char* name, const ActionAbstract& action, float least, float most) {
  _builder.Add(make_unique<ConditionActionCooldown>(name, action, least, most));
}

void Branches::Chance(const char* name, float chance, float rate) {
  _builder.Add(make_unique<ConditionChance>(name, chance, rate));
}

Branches& Branches::End(std::unique_ptr<engine::BehaviorTask> action) {
  _builder.Add(std::move(action)).End();
  return *this;
}

// --- attacks ---

Branches& Branches::TryAttackPlayer() {
  auto action =
      Begin<ActionAttackPlayer>("Try Attack Player", T::MinAttackPlayerTime, T::MaxAttackPlayerTime);
  // The same personal distance and health limits serve the action and the last two guards, so they
  // have to be changed together.
  action->MaxAttackDistance = _attack.PlayerDistanceToAttack;
  action->MinPlayerHealth = _attack.PlayerHealthToAttack;
  action->AttackMeleeChance = _attack.AttackMeleeChance;
  action->ShortAttackChance = T::AttackPlayerShortChance;
  action->MinAttackHealthDelta = T::MinAttackPlayerHealthDelta;
  action->MaxAttackHealthDelta = T::MaxAttackPlayerHealthDelta;
  HasSlot(&Blackboard::CanAttackPlayer);
  IsPlayerAlive();
  Cooldown("Attack player cooldown", *action, T::MinAttackPlayerCooldown, T::MaxAttackPlayerCooldown);
  // Rolled after slot, life and cooldown but before health and distance, so a roll that succeeds
  // can still come to nothing on those two.
  Chance("Attack player chance", T::AttackPlayerChance, T::AttackPlayerChanceRate);
  _builder.Add(make_unique<ConditionMinPlayerHealth>("Attack player health", _blackboard,
                                                     _attack.PlayerHealthToAttack));
  _builder.Add(make_unique<ConditionMinPlayerDistance>("Attack player distance", _blackboard, _npc,
                                                       _attack.PlayerDistanceToAttack));
  return End(std::move(action));
}

Branches& Branches::TryAttackNpc() {
  auto action = Begin<ActionAttackNpc>("Try Attack Npc", T::MinAttackNpcTime, T::MaxAttackNpcTime);
  // No guard asks for the distance here; his limit of 50 to 100 m goes to the action alone.
  action->MaxAttackDistance = _attack.NpcDistanceToAttack;
  action->AttackMeleeChance = _attack.AttackMeleeChance;
  action->ShortAttackChance = T::AttackNpcShortChance;
  action->MinAttackHealthDelta = T::MinAttackNpcHealthDelta;
  action->MaxAttackHealthDelta = T::MaxAttackNpcHealthDelta;
  HasSlot(&Blackboard::CanAttackNpc);
  Cooldown("Attack npc cooldown", *action, T::MinAttackNpcCooldown, T::MaxAttackNpcCooldown);
  Chance("Attack npc chance", T::AttackNpcChance, T::AttackNpcChanceRate);
  return End(std::move(action));
}

Branches& Branches::TryAttackVehicle() {
  auto action =
      Begin<ActionAttackVehicle>("Try Attack Vehicle", T::MinAttackVehicleTime, T::MaxAttackVehicleTime);
  action->MaxAttackDistance = _attack.VehicleDistanceToAttack;
  // The melee chance is one number for each person, shared by his three attacks and both ways of
  // fighting back.
  action->AttackMeleeChance = _attack.AttackMeleeChance;
  action->ShortAttackChance = T::AttackVehicleShortChance;
  action->MinAttackHealthDelta = T::MinAttackVehicleHealthDelta;
  action->MaxAttackHealthDelta = T::MaxAttackVehicleHealthDelta;
  HasSlot(&Blackboard::CanAttackVehicle);
  Cooldown("Attack vehicle cooldown", *action, T::MinAttackVehicleCooldown, T::MaxAttackVehicleCooldown);
  Chance("Attack vehicle chance", T::AttackVehicleChance, T::AttackVehicleChanceRate);
  return End(std::move(action));
}

// --- answers to an attack ---

Branches& Branches::TryFightBackPlayer() {
  auto action = Begin<ActionFightBackPlayer>("Try Fight Back Player", T::MinFightBackPlayerTime,
                                             T::MaxFightBackPlayerTime);
  // The fixed 100 m counts here and not his own 30 to 60 m, so he may answer from farther away
  // than he would open a fight.
  action->MaxDistance = T::MaxPlayerAttackDistance;
  action->AttackMeleeChance = _attack.AttackMeleeChance;
  HasSlot(&Blackboard::CanFightBackPlayer);
  IsPlayerAlive();
  Cooldown("Fight back player cooldown", *action, T::MinFightBackPlayerCooldown,
           T::MaxFightBackPlayerCooldown);
  // Drawn while the tree is built, so his patience stays the same: with 12 he answers sooner than
  // with 28. No chance is rolled in this branch; enough damage decides.
  const float tooMuch = TheRandom().Range(T::MinFightBackPlayerDamage, T::MaxFightBackPlayerDamage);
  _builder.Add(make_unique<ConditionMinDamageFromPlayer>("Min damage from player", _npc, tooMuch));
  return End(std::move(action));
}

Branches& Branches::TryFightBackNpc() {
  auto action =
      Begin<ActionFightBackNpc>("Try Fight Back Npc", T::MinFightBackNpcTime, T::MaxFightBackNpcTime);
  // The range is the common 100 m and not his own drawn one. No slot is asked for in this branch
  // either, so it sets no limit on how many defend themselves at once.
  action->MaxDistance = _attack.MaxNpcDistanceToAttack;
  action->AttackMeleeChance = _attack.AttackMeleeChance;
  Cooldown("Fight back npc cooldown", *action, T::MinFightBackNpcCooldown, T::MaxFightBackNpcCooldown);
  const float tooMuch = TheRandom().Range(T::MinFightBackNpcDamage, T::MaxFightBackNpcDamage);
  _builder.Add(make_unique<ConditionMinDamageFromNpc>("Min damage from npc", _npc, tooMuch));
  return End(std::move(action));
}

// No duration, cooldown or chance: damage from a living player is enough, and the action is given
// no time at which to stop. In a tree that can also fight back, this branch must come later, or it
// would be taken first.
Branches& Branches::TryFleePlayer() {
  auto action = Begin<ActionFleePlayer>("Try Flee Player");
  action->MaxDistance = T::MaxFleeDistance, action->RefreshTime = T::FleePositionRefreshRate;
  IsPlayerAlive();
  _builder.Condition("Has damage from player", std::bind_front(&Proactive::HasDamageFromPlayer, &_npc));
  return End(std::move(action));
}

// As with the player, but nobody asks whether he is alive, since the damage came from somebody
// else.
Branches& Branches::TryFleeNpc() {
  auto action = Begin<ActionFleeNpc>("Try Flee Npc");
  action->MaxDistance = T::MaxFleeDistance, action->RefreshTime = T::FleePositionRefreshRate;
  _builder.Condition("Has damage from npc", std::bind_front(&Proactive::HasDamageFromNpc, &_npc));
  return End(std::move(action));
}

// --- pastimes ---

Branches& Branches::TryTreasureHunt() {
  auto action =
      Begin<ActionTreasureHunt>("Try Treasure Hunt", T::MinTreasureHuntTime, T::MaxTreasureHuntTime);
  action->SearchRadius = T::TreasureHuntSearchRadius;
  // The slot is only asked about here. ActionTreasureHunt takes it by itself in OnStart, and may
  // give it back before its run ends, when the coins run out.
  HasSlot(&Blackboard::CanTreasureHunt);
  Cooldown("Treasure Hunt cooldown", *action, T::MinTreasureHuntCooldown, T::MaxTreasureHuntCooldown);
  Chance("Treasure Hunt chance", T::TreasureHuntChance, T::TreasureHuntChanceRate);
  return End(std::move(action));
}

Branches& Branches::TryIdle() {
  auto action = Begin<ActionIdle>("Try Idle", T::MinIdleTime, T::MaxIdleTime);
  action->TargetDistance = T::IdleTargetDistance;
  action->TargetRefreshRate = T::IdleTargetRefreshRate;
  action->TargetNpcChance = T::IdleTargetNpcChance;
  // No slot is asked for, so many may idle at the same time; only the cooldown and the chance
  // spread them out.
  Cooldown("Idle cooldown", *action, T::MinIdleCooldown, T::MaxIdleCooldown);
  Chance("Idle chance", T::IdleChance, T::IdleChanceRate);
  return End(std::move(action));
}

Branches& Branches::TryFollowPlayer() {
  auto action =
      Begin<ActionFollowPlayer>("Try Follow Player", T::MinFollowPlayerTime, T::MaxFollowPlayerTime);
  action->MinLookDuration = T::MinFollowPlayerLookDuration;
  action->MaxLookDuration = T::MaxFollowPlayerLookDuration;
  HasSlot(&Blackboard::CanFollowPlayer);
  // A follower needs a living player at the start, and this is settled before the chance is
  // rolled.
  IsPlayerAlive();
  Cooldown("Follow player cooldown", *action, T::MinFollowPlayerCooldown, T::MaxFollowPlayerCooldown);
  Chance("Follow player chance", T::FollowPlayerChance, T::FollowPlayerChanceRate);
  return End(std::move(action));
}

Branches& Branches::TryFollowNpc() {
  auto action = Begin<ActionFollowNpc>("Try Follow Npc", T::MinFollowNpcTime, T::MaxFollowNpcTime);
  // No guard looks for a person first; the action gets the radius of 30 m and has to cope with
  // finding nobody.
  action->NpcSearchRadius = T::FollowNpcSearchRadius;
  action->MinLookDuration = T::MinFollowNpcLookDuration;
  action->MaxLookDuration = T::MaxFollowNpcLookDuration;
  HasSlot(&Blackboard::CanFollowNpc);
  Cooldown("Follow npc cooldown", *action, T::MinFollowNpcCooldown, T::MaxFollowNpcCooldown);
  Chance("Follow npc chance", T::FollowNpcChance, T::FollowNpcChanceRate);
  return End(std::move(action));
}

Branches& Branches::TryCurious() {
  auto action = Begin<ActionCurious>("Try Curious", T::MinCuriousTime, T::MaxCuriousTime);
  // These are separate from the duration given to Begin, although both cover 3 to 5 s.
  action->MinObserveTime = T::MinCuriousObserverTime, action->MaxObserveTime = T::MaxCuriousObserveTime;
  action->SearchRadius = T::CuriousSearchRadius, action->OffsetRadius = T::CuriousInterestOffset;
  HasSlot(&Blackboard::CanCurious);
  Cooldown("Curious cooldown", *action, T::MinCuriousCooldown, T::MaxCuriousCooldown);
  Chance("Curious chance", T::CuriousChance, T::CuriousChanceRate);
  return End(std::move(action));
}

Branches& Branches::TryWanderNearPlayer() {
  auto action = Begin<ActionWanderNearPlayer>("Try Wander Near Player", T::MinWanderNearPlayerTime,
                                              T::MaxWanderNearPlayerTime);
  // Segments, radius and refresh time are handed over as ranges; unlike the attack limits they are
  // not settled while the tree is built.
  action->MinSegments = T::MinWanderNearPlayerSegments, action->MaxSegments = T::MaxWanderNearPlayerSegments;
  action->MinRadius = T::MinWanderNearPlayerRadius, action->MaxRadius = T::MaxWanderNearPlayerRadius;
  action->MinRefreshTime = T::MinWanderNearPlayerRefreshTime;
  action->MaxRefreshTime = T::MaxWanderNearPlayerRefreshTime;
  HasSlot(&Blackboard::CanWanderNearPlayer);
  IsPlayerAlive();
  Cooldown("Wander near player cooldown", *action, T::MinWanderNearPlayerCooldown,
           T::MaxWanderNearPlayerCooldown);
  Chance("Wander near player chance", T::WanderNearPlayerChance, T::WanderNearPlayerChanceRate);
  return End(std::move(action));
}

Branches& Branches::TryWanderNearNpc() {
  auto action =
      Begin<ActionWanderNearNpc>("Try Wander Near Npc", T::MinWanderNearNpcTime, T::MaxWanderNearNpcTime);
  action->MinSegments = T::MinWanderNearNpcSegments, action->MaxSegments = T::MaxWanderNearNpcSegments;
  action->MinRadius = T::MinWanderNearNpcRadius, action->MaxRadius = T::MaxWanderNearNpcRadius;
  action->MinRefreshTime = T::MinWanderNearNpcRefreshTime;
  action->MaxRefreshTime = T::MaxWanderNearNpcRefreshTime;
  // The one setting that wandering near the player does without: there the centre is known, here
  // it has to be searched for.
  action->NpcSearchRadius = T::WanderNearNpcSearchRadius;
  HasSlot(&Blackboard::CanWanderNearNpc);
  Cooldown("Wander near npc cooldown", *action, T::MinWanderNearNpcCooldown, T::MaxWanderNearNpcCooldown);
  Chance("Wander near npc chance", T::WanderNearNpcChance, T::WanderNearNpcChanceRate);
  return End(std::move(action));
}

// This branch has no guards, so it belongs at the end of the selector: whatever is appended behind
// it is reached only when the wandering itself fails. It has no time limit either, only a refresh
// time.
Branches& Branches::TryWander() {
  auto action = Begin<ActionWander>("Try Wander");
  action->RefreshTime = T::WanderRefreshTime, action->IsRefreshRequired = T::WanderRefreshRequired;
  return End(std::move(action));
}

}  // namespace npc
