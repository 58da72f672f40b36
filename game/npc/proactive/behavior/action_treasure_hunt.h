#pragma once
// He snatches the coins that lie about, one after another. His tree is ticked too seldom for that, so a routine
// watches the coin in every frame.

#include "game/npc/proactive/behavior/action_abstract.h"

namespace npc {

class ActionTreasureHunt : public ActionAbstract, public engine::Tracked {
 public:
  static constexpr const char* ActionName = "Treasure Hunt";
  static constexpr float PickDistance = 2, ChangeDistance = 0.1f, HeadOffset = 1.2f;  // m
  static constexpr float PickDelay = 0.55f;                                           // s

  ActionTreasureHunt(npc::Blackboard& blackboard, Proactive& npc)
      : ActionAbstract(ActionName, blackboard, npc) {}
  float SearchRadius = 0;

 private:
  struct ObservationState {
    engine::Ref<HumanBotUnit> Unit;
    engine::RoutineHandle Routine;
    bool Active = false;
  };

  void OnStart() override;
  Status OnUpdate() override;
  void OnExit() override;

  bool CanObserve() const { return Npc.IsAvailable() && !Npc.IsDead(); }
  bool HasTarget() const { return _target && _target->IsActive(); }
  bool FindTarget();
  bool GoForNextCoin();
  bool TryPickCoin();
  static engine::Routine Observe(engine::Ref<ActionTreasureHunt> self);
  void ClearObservation();
  void StopObservation();
  void OnUnitReleased(HumanBotUnit&) { StopObservation(); }

  engine::Ref<Node> _target;
  ObservationState _observation;
};

}  // namespace npc
