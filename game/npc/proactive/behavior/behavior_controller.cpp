/*
 * Builds the decision tree of one proactive person according to his type, and ticks it while he is
 * fit to act. At the root he must be alive; then a selector goes through the branches in the order
 * in which they were appended, so the order of the calls below sets his priorities. A stun resets
 * the tree, and Dispose unhooks that listener before it resets the tree as well.
 */
#include "game/npc/proactive/behavior/behavior_controller.h"

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/npc/proactive/behavior/behavior_tree_builder_extensions.h"
#include "game/npc/proactive/behavior/blackboard.h"
#include "game/npc/proactive/proactive.h"

namespace npc {
namespace {

using Branches = BehaviorTreeBuilderExtensions;

// Called once for each tree, so a person keeps his limits: one may attack the player from 35 m,
// another from 55 m. MaxNpcDistanceToAttack is not drawn and is the same 100 m for everybody.
BehaviorAttackParams CreateAttackParams() {
  using T = BehaviorTuning;
  engine::Rng& random = engine::TheRandom();
  const NpcRemoteConfig& config = Blackboard::Config();
  return {
      .PlayerDistanceToAttack = random.Range(T::MinAttackPlayerDistance, T::MaxAttackPlayerDistance),
      .NpcDistanceToAttack = random.Range(T::MinAttackNpcDistance, T::MaxAttackNpcDistance),
      .MaxNpcDistanceToAttack = T::MaxAttackNpcDistance,
      .VehicleDistanceToAttack = random.Range(T::MinAttackVehicleDistance, T::MaxAttackVehicleDistance),
      .AttackMeleeChance = random.Range(T::MinNpcMeleeAttackChance, T::MaxNpcMeleeAttackChance),
      .PlayerHealthToAttack = random.Range(config.minPlayerHealthToAttack, config.maxPlayerHealthToAttack)};
}

// What comes first is tried first.

void CreateUniversalBehavior(Branches& tree) {
  tree.TryAttackNpc().TryAttackVehicle().TryAttackPlayer();
  // Fighting back stands before fleeing, so he runs only when that branch is refused, for instance
  // by its cooldown.
  tree.TryFightBackPlayer().TryFightBackNpc().TryFleePlayer().TryFleeNpc();
  tree.TryTreasureHunt().TryIdle().TryFollowPlayer().TryFollowNpc();
}

void CreateAggressiveBehavior(Branches& tree) {
  tree.TryAttackPlayer().TryAttackNpc().TryAttackVehicle();
  tree.TryFightBackPlayer().TryFightBackNpc();
  tree.TryTreasureHunt().TryIdle().TryFollowNpc();
}

void CreatePassiveBehavior(Branches& tree) {
  tree.TryAttackVehicle().TryAttackNpc();
  tree.TryFightBackPlayer().TryFightBackNpc();
  tree.TryTreasureHunt().TryIdle().TryFollowNpc().TryFollowPlayer();
}

// Damage makes him run, as this tree has no branch for fighting back.
void CreateFriendlyBehavior(Branches& tree) {
  tree.TryAttackVehicle();
  tree.TryFleePlayer().TryFleeNpc();
  tree.TryTreasureHunt().TryIdle().TryFollowPlayer().TryFollowNpc();
}

engine::BehaviorTree CreateTree(BehaviorType type, Blackboard& blackboard, Proactive& npc) {
  struct Kind {
    const char* name;
    void (*create)(Branches&);
  };
  const Kind kind = type == BehaviorType::Friendly     ? Kind{"Friendly behavior", CreateFriendlyBehavior}
                    : type == BehaviorType::Passive    ? Kind{"Passive behavior", CreatePassiveBehavior}
                    : type == BehaviorType::Aggressive ? Kind{"Aggressive behavior", CreateAggressiveBehavior}
                                                       : Kind{"Behavior", CreateUniversalBehavior};
  engine::BehaviorTreeBuilder builder;
  builder.Sequence(kind.name).Condition("I'm alive", [&npc] { return npc.IsAlive(); }).Selector("selector");
  Branches branches(builder, blackboard, npc, CreateAttackParams());
  kind.create(branches);
  branches.TryCurious().TryWanderNearPlayer().TryWanderNearNpc().TryWander();  // all end alike
  // The two End calls close the selector and the sequence; each branch has already closed its own.
  return builder.End().End().Build();
}

}  // namespace

// The tree's alive condition holds a reference to *_npc, so _npc must stay declared before _tree:
// built first, destroyed last.
BehaviorController::BehaviorController(std::unique_ptr<Proactive> npc, Blackboard& blackboard,
                                       BehaviorType type)
    : _npc(std::move(npc)),
      _blackboard(blackboard),
      _behaviorType(type),
      _tree(CreateTree(type, blackboard, *_npc)) {
  _npc->GetUnit()->OnStunnedEvent.Add(this, &BehaviorController::OnStunned);
}

// Defined here, where Proactive is a complete type, as unique_ptr needs that to delete it.
BehaviorController::~BehaviorController() = default;

void BehaviorController::Update(float time) {
  if (!_npc->IsAvailable() || !_blackboard.Player() || !_npc->IsOnNavMesh()) return;
  const HumanBotUnit& unit = *_npc->GetUnit();
  if (unit.Lifetime() < MinLifetime) return;
  // Skipped updates leave _lastUpdateTime alone, so their time goes into the next delta: last 10
  // s, now 12 s, gives 2 s.
  if (_lastUpdateTime > 0) _npc->SetDeltaTime(time - _lastUpdateTime);
  _lastUpdateTime = time;
  // An effect holds back only the tick; the clock above goes on.
  if (!unit.IsControlledByEffect()) _tree.Tick();
}

void BehaviorController::Dispose() {
  if (HumanBotUnit* unit = _npc->GetUnit()) unit->OnStunnedEvent.Remove(this, &BehaviorController::OnStunned);
  _tree.Reset();
}

}  // namespace npc
