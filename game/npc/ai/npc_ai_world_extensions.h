#pragma once
// Beside a brain: what it does about things in its way.

#include "engine/scene/component.h"

namespace npc {

class NpcBrain;

// When to look ahead: now and then, and more often while the target is hidden behind something.
class LookAheadTimer {
 public:
  bool IsDue(const NpcBrain& brain, float rate, float lowRate);

 private:
  float _timer = 0, _lowRateTimer = 0;  // s
};

// Smashes what can be smashed.
class NpcAiDestructibleDestroyerExtension : public engine::Component {
 public:
  static constexpr float InteractDistance = 2;                       // m
  static constexpr float RayCastRate = 0.3f, RayCastLowRate = 0.5f;  // s

  explicit NpcAiDestructibleDestroyerExtension(NpcBrain& brain) : _brain(brain) {}
  void OnUpdate() override;

 private:
  NpcBrain& _brain;
  LookAheadTimer _timer;
};

// Opens doors.
class NpcAiInteractionExtension : public engine::Component {
 public:
  static constexpr engine::Vec3 HeightOffset{0, 0.2f, 0};

  explicit NpcAiInteractionExtension(NpcBrain& brain) : _brain(brain) {}
  float InteractDistance = 3;                       // m
  float RayCastRate = 0.3f, RayCastLowRate = 0.5f;  // s
  void OnUpdate() override;

 private:
  NpcBrain& _brain;
  LookAheadTimer _timer;
};

}  // namespace npc
