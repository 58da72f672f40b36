#pragma once
// Picking a fight, fighting back and running away.

#include "game/npc/proactive/behavior/action_abstract.h"

namespace scene {
class IDamage;
}

namespace npc {

// A fight with fists or gun, whichever he has drawn at its start.
class ActionFight : public ActionAbstract {
 public:
  using ActionAbstract::ActionAbstract;
  float AttackMeleeChance = 0;

 protected:
  void OnStart() override;
  Status KeepAttacking(Node& target);
  static bool CanBeFought(const NpcBrain* brain);

 private:
  bool _isMeleeAttack = false;
};

// One that he begins himself. A short one ends as soon as it has done some harm.
class ActionAttack : public ActionFight {
 public:
  using ActionFight::ActionFight;
  float MaxAttackDistance = 0, ShortAttackChance = 0;
  int MinAttackHealthDelta = 0, MaxAttackHealthDelta = 0;

 protected:
  void OnStart() override;
  bool HasDoneEnough(int health) const { return _isShortAttack && health <= _targetHealth - _healthDelta; }
  bool IsOutOfReach(const Node& target) const { return Npc.Distance(target.Position()) > MaxAttackDistance; }

  int _targetHealth = 0;  // at the start

 private:
  bool _isShortAttack = false;
  int _healthDelta = 0;
};

class ActionAttackPlayer : public ActionAttack {
 public:
  ActionAttackPlayer(npc::Blackboard& blackboard, Proactive& npc)
      : ActionAttack("Attack Player", blackboard, npc, BlackboardList::Attackers) {}
  int MinPlayerHealth = 0;

 private:
  void OnStart() override;
  Status OnUpdate() override;
};

class ActionAttackNpc : public ActionAttack {
 public:
  ActionAttackNpc(npc::Blackboard& blackboard, Proactive& npc)
      : ActionAttack("Attack Npc", blackboard, npc, BlackboardList::NpcAttackers) {}

 private:
  void OnStart() override;
  Status OnUpdate() override;
  engine::Ref<NpcBrain> _ai;
};

// The one that is nearest to the player, where it is seen.
class ActionAttackVehicle : public ActionAttack {
 public:
  ActionAttackVehicle(npc::Blackboard& blackboard, Proactive& npc)
      : ActionAttack("Attack Vehicle", blackboard, npc, BlackboardList::VehicleAttackers) {}

 private:
  void OnStart() override;
  Status OnUpdate() override;
  engine::Ref<Node> _target;
  engine::Ref<scene::IDamage> _damage;
};

class ActionFightBackPlayer : public ActionFight {
 public:
  ActionFightBackPlayer(npc::Blackboard& blackboard, Proactive& npc)
      : ActionFight("Fight Back Player", blackboard, npc, BlackboardList::FightBackers) {}
  float MaxDistance = 0;

 private:
  Status OnUpdate() override;
};

class ActionFightBackNpc : public ActionFight {
 public:
  ActionFightBackNpc(npc::Blackboard& blackboard, Proactive& npc)
      : ActionFight("Fight Back Npc", blackboard, npc) {}
  float MaxDistance = 0;

 private:
  void OnStart() override;
  Status OnUpdate() override;
  engine::Ref<NpcBrain> _ai;
};

// He runs until he is far away and has forgotten the blow.
class ActionFlee : public ActionAbstract {
 public:
  using ActionAbstract::ActionAbstract;
  float MaxDistance = 0, RefreshTime = 0;

 protected:
  Status FleeFrom(Vec3 danger, bool isDamageExpired);

 private:
  float _nextRefreshTime = 0;
};

class ActionFleePlayer : public ActionFlee {
 public:
  ActionFleePlayer(npc::Blackboard& blackboard, Proactive& npc)
      : ActionFlee("Flee From Player", blackboard, npc) {}

 private:
  Status OnUpdate() override;
};

class ActionFleeNpc : public ActionFlee {
 public:
  ActionFleeNpc(npc::Blackboard& blackboard, Proactive& npc) : ActionFlee("Flee From Npc", blackboard, npc) {}

 private:
  void OnStart() override;
  Status OnUpdate() override;
  engine::Ref<NpcBrain> _ai;
};

}  // namespace npc
