#pragma once
// One proactive person: his role, and the tree of his type that commands it.

#include <memory>

#include "engine/base/behavior_tree.h"
#include "engine/base/object.h"
#include "game/npc/proactive/npc_service_data.h"

namespace npc {

class Blackboard;
class HumanBotUnit;
class Proactive;

class BehaviorController : public engine::Tracked {
 public:
  static constexpr float MinLifetime = 0.2f;  // s before his first thought

  BehaviorController(std::unique_ptr<Proactive> npc, Blackboard& blackboard, BehaviorType type);
  ~BehaviorController();
  void Update(float time);
  void Dispose();  // the running action gives back its slot and its claims

  Proactive& GetNpc() const { return *_npc; }
  const engine::BehaviorTree& GetBehaviorTree() const { return _tree; }
  BehaviorType GetBehaviorType() const { return _behaviorType; }

 private:
  void OnStunned(HumanBotUnit&) { _tree.Reset(); }

  const std::unique_ptr<Proactive> _npc;
  Blackboard& _blackboard;
  const BehaviorType _behaviorType;
  engine::BehaviorTree _tree;
  float _lastUpdateTime = 0;
};

}  // namespace npc
