#pragma once
// A brain's eyes: it looks round four times a second, and keeps track of its target.

#include "engine/base/event.h"
#include "game/npc/brain/brain_settings.h"
#include "game/npc/brain/npc_targets.h"

namespace npc {

class BrainSenses : public SenseSettings {
 public:
  explicit BrainSenses(NpcBrain& brain) : _brain(brain) {}

  engine::Event<> OnPlayerDetected;  // each time that he comes into view
  int StartingChaseDistance() const { return _startingChaseDistance; }

  const Target& GetTarget() const { return _target; }
  engine::Vec3 TargetPoint() const { return _targetPoint; }  // where to aim
  float DistanceFromTarget() const { return _distance; }     // m to that point; 0 without a target
  bool IsTargetObstructed() const { return _isObstructed; }

  engine::Vec3 Eyes() const;
  bool IsHidden(const Target& target) const;  // behind a wall, at this moment

 private:
  friend class NpcBrain;
  void Reset(const SenseSettings& settings);
  void SetTarget(engine::Node* node);
  bool Look(float delta);  // true when it has looked in this frame
  bool TrackTarget();      // false when it is lost
  void MeasureTarget();
  bool Sees(engine::Node& node) const;
  engine::Node* PlayerToChase() const;
  engine::Node* FindEnemy() const;

  NpcBrain& _brain;
  Target _target;
  engine::Vec3 _targetPoint;
  float _distance = 0, _untilLook = 0;
  int _startingChaseDistance = 0;
  bool _isObstructed = false, _seesPlayer = false;
};

}  // namespace npc
