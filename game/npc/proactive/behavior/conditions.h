#pragma once
// The guards of a branch. Each tree has its own, so everybody keeps his own timers.

#include "game/npc/proactive/behavior/action_abstract.h"

namespace npc {

// Holds once the action has rested for a time that is drawn anew after each of its runs.
class ConditionActionCooldown : public engine::BehaviorCondition {
 public:
  ConditionActionCooldown(std::string name, const ActionAbstract& action, float least, float most)
      : BehaviorCondition(std::move(name)), Action(action), MinCooldownTime(least), MaxCooldownTime(most) {}
  const ActionAbstract& Action;
  const float MinCooldownTime, MaxCooldownTime;

 private:
  void OnInit() override { RefreshCooldownTime(); }
  bool Holds() override;
  void RefreshCooldownTime();
  float _lastExitActionTime = 0, _cooldownTime = 0;
};

// One roll in so many seconds, however often it is asked; none the first time.
class ConditionChance : public engine::BehaviorCondition {
 public:
  ConditionChance(std::string name, float chance, float rate)
      : BehaviorCondition(std::move(name)), Chance(chance), CheckRateTime(rate) {}
  const float Chance, CheckRateTime;

 private:
  void OnInit() override { _nextCheckTime = Blackboard::Time + CheckRateTime; }
  bool Holds() override;
  float _nextCheckTime = 0;
};

class ConditionMinDamageFromNpc : public engine::BehaviorCondition {
 public:
  ConditionMinDamageFromNpc(std::string name, const Proactive& npc, float least)
      : BehaviorCondition(std::move(name)), Npc(npc), MinDamage(least) {}
  const Proactive& Npc;
  const float MinDamage;

 private:
  bool Holds() override { return !Npc.IsNpcDamageExpired() && Npc.GetNpcLastDamageAmount() >= MinDamage; }
};

class ConditionMinDamageFromPlayer : public engine::BehaviorCondition {
 public:
  ConditionMinDamageFromPlayer(std::string name, const Proactive& npc, float least)
      : BehaviorCondition(std::move(name)), Npc(npc), MinDamage(least) {}
  const Proactive& Npc;
  const float MinDamage;

 private:
  bool Holds() override {
    return !Npc.IsPlayerDamageExpired() && Npc.GetPlayerLastDamageAmount() >= MinDamage;
  }
};

// Holds while the player is this near, or nearer.
class ConditionMinPlayerDistance : public engine::BehaviorCondition {
 public:
  ConditionMinPlayerDistance(std::string name, const npc::Blackboard& blackboard, const Proactive& npc,
                             float distance)
      : BehaviorCondition(std::move(name)), Blackboard(blackboard), Npc(npc), MinDistance(distance) {}
  const npc::Blackboard& Blackboard;
  const Proactive& Npc;
  const float MinDistance;

 private:
  bool Holds() override { return Npc.Distance(Blackboard.Player()->Position()) <= MinDistance; }
};

// Nobody picks on a player who is nearly done for, unless he sits in a vehicle.
class ConditionMinPlayerHealth : public engine::BehaviorCondition {
 public:
  ConditionMinPlayerHealth(std::string name, const npc::Blackboard& blackboard, int health)
      : BehaviorCondition(std::move(name)), Blackboard(blackboard), MinPlayerHealth(health) {}
  const npc::Blackboard& Blackboard;
  const int MinPlayerHealth;

 private:
  bool Holds() override {
    return Blackboard.GetPlayerHealth() > MinPlayerHealth || Blackboard.IsPlayerDriver();
  }
};

}  // namespace npc
