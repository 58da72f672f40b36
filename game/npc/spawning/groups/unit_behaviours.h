#pragma once
// What a designer adds to a spot of a spawn group: the person on it dances, or walks a round. They leave every other
// kind of unit alone.

#include <vector>

#include "engine/scene/component.h"
#include "game/npc/brain/brain_types.h"

namespace npc {

class IUnit;
class UnitData;

class UnitBehaviour : public engine::Component {
 public:
  engine::Ref<UnitData> unitData;  // the spot
  UnitData* GetUnitData() const { return unitData.Get(); }
  virtual void ApplyBehaviour(IUnit& unit) = 0;
};

class EmotionLoopBehaviour : public UnitBehaviour {
 public:
  int emotionId = 1;
  void ApplyBehaviour(IUnit& unit) override;
};

class WanderTypeBehaviour : public UnitBehaviour {
 public:
  WanderType wanderType = WanderType::Waypoints;
  std::vector<engine::Ref<engine::Node>> waypoints;
  WaypointType waypointsType = WaypointType::Loop;
  float stoppingDistance = 3;  // m before each waypoint
  void ApplyBehaviour(IUnit& unit) override;
};

}  // namespace npc
