#pragma once
// What he does while he fights nobody: he stands about, follows, stares and wanders.

#include <array>

#include "game/npc/proactive/behavior/action_abstract.h"

namespace npc {

// Ends when its time is up, when he is hurt, and when there are coins to be had.
class ActionPastime : public ActionAbstract {
 public:
  using ActionAbstract::ActionAbstract;

 protected:
  static constexpr int kTurnTime = 1;  // s
  bool IsOver() const { return Blackboard.CanTreasureHunt() || IsActionTimeFinished() || Npc.IsDead(); }
  bool IsOverOrDamaged() const { return IsOver() || IsDamaged(); }
};

class ActionIdle : public ActionPastime {
 public:
  ActionIdle(npc::Blackboard& blackboard, Proactive& npc) : ActionPastime("Idle", blackboard, npc) {}
  float TargetDistance = 0, TargetRefreshRate = 0, TargetNpcChance = 0;

 private:
  void OnStart() override;
  Status OnUpdate() override;
  void OnExit() override;
  void DetectTarget();

  engine::Ref<Node> _target;  // whom he faces
  float _nextTargetRefreshTime = 0;
};

// He runs after somebody until he has stood before him for a while.
class ActionFollow : public ActionPastime {
 public:
  using ActionPastime::ActionPastime;
  float MinLookDuration = 0, MaxLookDuration = 0;

 protected:
  void OnStart() override;
  void OnExit() override;
  Status KeepFollowing(Node& target);

 private:
  void LookAt(Node& target);
  float _lookDuration = 0, _lookStartTime = 0;
  bool _looking = false;
};

class ActionFollowPlayer : public ActionFollow {
 public:
  ActionFollowPlayer(npc::Blackboard& blackboard, Proactive& npc)
      : ActionFollow("Follow Player", blackboard, npc, BlackboardList::Followers) {}

 private:
  void OnStart() override;
  Status OnUpdate() override;
};

class ActionFollowNpc : public ActionFollow {
 public:
  ActionFollowNpc(npc::Blackboard& blackboard, Proactive& npc)
      : ActionFollow("Follow Npc", blackboard, npc, BlackboardList::NpcFollowers) {}
  float NpcSearchRadius = 0;

 private:
  void OnStart() override;
  Status OnUpdate() override;
  engine::Ref<NpcBrain> _targetAi;
};

// He walks up to a chest, a weapon or a vehicle near the player and stares at it.
class ActionCurious : public ActionPastime {
 public:
  ActionCurious(npc::Blackboard& blackboard, Proactive& npc)
      : ActionPastime("Curious", blackboard, npc, BlackboardList::Curious) {}
  float MinObserveTime = 0, MaxObserveTime = 0, SearchRadius = 0, OffsetRadius = 0;

 private:
  using Picker = Node* (npc::Blackboard::*)(Vec3, float, bool) const;
  void OnStart() override;
  Status OnUpdate() override;
  void OnExit() override;
  void RefreshInterest();
  void Observe();

  std::array<Picker, 3> _pickers{&npc::Blackboard::GetNearestChest, &npc::Blackboard::GetNearestWeapon,
                                 &npc::Blackboard::GetNearestVehicle};
  Vec3 _interest, _destination;
  float _observeTime = 0, _observerDuration = 0;
  bool _hasInterest = false;
};

// He runs rings round somebody; the ring moves along.
class ActionWanderNear : public ActionPastime {
 public:
  static constexpr float AngleVariation = 15;  // degrees
  using ActionPastime::ActionPastime;
  int MinSegments = 0, MaxSegments = 0;
  float MinRadius = 0, MaxRadius = 0, MinRefreshTime = 0, MaxRefreshTime = 0;

 protected:
  void CreateWaypoints(Vec3 center);
  Status KeepCircling(Vec3 center);

 private:
  bool FindWaypoint(Vec3 center, float angle, Vec3& waypoint) const;
  void UpdateWaypoints(Vec3 center);
  void PlanRefresh();

  std::vector<Vec3> _waypoints;
  std::vector<float> _angles;  // degrees, one for each waypoint
  float _radius = 0, _nextRefreshTime = 0;
};

class ActionWanderNearPlayer : public ActionWanderNear {
 public:
  ActionWanderNearPlayer(npc::Blackboard& blackboard, Proactive& npc)
      : ActionWanderNear("Wander Near Player", blackboard, npc, BlackboardList::WanderersNearPlayer) {}

 private:
  void OnStart() override;
  Status OnUpdate() override;
};

class ActionWanderNearNpc : public ActionWanderNear {
 public:
  ActionWanderNearNpc(npc::Blackboard& blackboard, Proactive& npc)
      : ActionWanderNear("Wander Near Npc", blackboard, npc, BlackboardList::WanderersNearNpc) {}
  float NpcSearchRadius = 0;

 private:
  void OnStart() override;
  Status OnUpdate() override;
  engine::Ref<NpcBrain> _targetAi;
};

// The last resort. It succeeds at once, so that at each tick he looks for something better.
class ActionWander : public ActionAbstract {
 public:
  ActionWander(npc::Blackboard& blackboard, Proactive& npc) : ActionAbstract("Wander", blackboard, npc) {}
  float RefreshTime = 0;
  bool IsRefreshRequired = false;  // the middle of his wanderings follows the player

 private:
  void OnInit() override { _nextRefreshTime = Blackboard::Time + RefreshTime; }
  Status OnUpdate() override;
  float _nextRefreshTime = 0;
};

}  // namespace npc
