#pragma once
// What all leaves of a proactive person's tree share. Success: he is done, and decides afresh at his next tick.
// Failure: he could not, and the next branch is tried at once. Continue: he goes on with it.

#include <optional>

#include "engine/base/behavior_tree.h"
#include "game/npc/proactive/behavior/blackboard.h"
#include "game/npc/proactive/proactive.h"

namespace npc {

class NpcBrain;

class ActionAbstract : public engine::BehaviorTask {
 public:
  using Node = engine::Node;
  using Vec3 = engine::Vec3;
  using Status = engine::TaskStatus;

  // With a list, he holds a slot of it for as long as a run lasts.
  ActionAbstract(std::string name, npc::Blackboard& blackboard, Proactive& npc,
                 std::optional<BlackboardList> list = {})
      : BehaviorTask(std::move(name)), Blackboard(blackboard), Npc(npc), _list(list) {}

  float StartActionTime = 0, ExitActionTime = 0;       // 0: never
  float MinActionDuration = 0, MaxActionDuration = 0;  // both 0: it has no end of its own

 protected:
  void OnStart() override;
  void OnExit() override;

  bool IsActionTimeFinished() const;
  bool IsDamaged() const { return Npc.HasDamageFromPlayer() || Npc.HasDamageFromNpc(); }
  Node& Player() const { return *Blackboard.Player(); }
  void StopRotating();

  // Until the run ends, no other action picks it.
  void Claim(Node* node);
  // Claims himself, and the nearest other one who is still free; null when there is none.
  NpcBrain* ClaimNearestNpc(float radius);
  static bool IsUpAndAbout(const NpcBrain* brain);

  npc::Blackboard& Blackboard;
  Proactive& Npc;

 private:
  const std::optional<BlackboardList> _list;
  std::vector<engine::Ref<Node>> _claimed;
  float _actionDuration = 0;
  bool _hasDuration = false;
};

}  // namespace npc
