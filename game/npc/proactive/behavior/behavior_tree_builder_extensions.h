#pragma once
// The branches of which the trees are put together. Each call appends one to the builder's open selector: its guards,
// its cooldown, its chance, further conditions, and then its action.

#include "engine/base/behavior_tree.h"

namespace npc {

class ActionAbstract;
class Blackboard;
class Proactive;

// Drawn once for each person.
struct BehaviorAttackParams {
  float PlayerDistanceToAttack = 0, NpcDistanceToAttack = 0, MaxNpcDistanceToAttack = 0;
  float VehicleDistanceToAttack = 0;
  float AttackMeleeChance = 0;
  int PlayerHealthToAttack = 0;  // he leaves a player alone who has no more
};

class BehaviorTreeBuilderExtensions {
 public:
  using Self = BehaviorTreeBuilderExtensions;
  BehaviorTreeBuilderExtensions(engine::BehaviorTreeBuilder& builder, Blackboard& blackboard, Proactive& npc,
                                const BehaviorAttackParams& attack)
      : _builder(builder), _blackboard(blackboard), _npc(npc), _attack(attack) {}

  Self& TryAttackPlayer();
  Self& TryAttackNpc();
  Self& TryAttackVehicle();
  Self& TryFightBackPlayer();
  Self& TryFightBackNpc();
  Self& TryFleePlayer();
  Self& TryFleeNpc();
  Self& TryTreasureHunt();
  Self& TryIdle();
  Self& TryFollowPlayer();
  Self& TryFollowNpc();
  Self& TryCurious();
  Self& TryWanderNearPlayer();
  Self& TryWanderNearNpc();
  Self& TryWander();

 private:
  template <class Action>
  std::unique_ptr<Action> Begin(const char* name, float minDuration = 0, float maxDuration = 0);
  void HasSlot(bool (Blackboard::*has)() const);
  void IsPlayerAlive();
  void Cooldown(const char* name, const ActionAbstract& action, float least, float most);
  void Chance(const char* name, float chance, float rate);
  Self& End(std::unique_ptr<engine::BehaviorTask> action);

  engine::BehaviorTreeBuilder& _builder;
  Blackboard& _blackboard;
  Proactive& _npc;
  const BehaviorAttackParams _attack;
};

}  // namespace npc
