#pragma once
// Steps that send the player somewhere.

#include "game/story/missions/abstract_mission.h"
#include "game/story/missions/places/mission_item_pools.h"

namespace story {

class MissionCheckpointsData : public AbstractMissionData {
 public:
  core::WorldId* checkpoints = nullptr;  // the start; its children are the other gates
  int loopsCount = 0;                    // laps, which end at the start; 0: one way
  float width = 0;                       // metres, of a gate
  void Fields(engine::Archive& a) override;
  void Check(const Report& report) const override;
};

// Drive through gates in their order. A few show at a time; a countdown that does not start by itself starts at the first.
class MissionCheckpoints : public AbstractMission<MissionCheckpointsData> {
 public:
  const engine::Node* GetNextGate() const;  // null at the end

 private:
  void StartMission() override;
  void CleanUp() override;
  bool HasBegun() const override { return _positionIndex > 0; }
  core::WordIDs FirstErrand() const;
  bool PlanCourse();
  void OnGateEntered(size_t slot);
  void LayOutGates();
  void ShowGate(size_t position, size_t slot);
  bool IsRolling() const;
  void StartFromInside();
  void LeadToCar();
  engine::Node* FindCar() const;

  std::vector<engine::Ref<engine::Node>> _positions;  // the whole course, gate by gate
  std::vector<engine::Ref<MissionItemPools::Gate>> _checkpointsView;
  size_t _positionIndex = 0, _viewIndex = 0;  // of the gate to pass next
  engine::Ref<engine::Node> _lastCar;         // that he has driven meanwhile, and no taxi
};

class MissionPlayerTriggerData : public AbstractMissionData {
 public:
  core::WorldId* playerTrigger =
      nullptr;  // list it in `objects` too, so that it notices one who is there already
  void Fields(engine::Archive& a) override;
  void Check(const Report& report) const override;
};

// Get there, on foot or in a vehicle.
class MissionPlayerTrigger : public AbstractMission<MissionPlayerTriggerData> {
  void StartMission() override;
};

}  // namespace story
