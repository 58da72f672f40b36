#pragma once
// Turns a person's animator and head look down by levels, and remembers how they were.

#include <optional>
#include <vector>

#include "engine/data/enum.h"
#include "game/npc/model/npc_animator.h"

namespace npc {

// Undefined makes the next level apply afresh, whichever it is.
ENGINE_ENUM(NpcOptimizationState, Undefined, None, Medium, FullWithPuppet, Full);

class AnimationOptimizationContext {
 public:
  void Bind(NpcAnimator* animator, const std::vector<engine::Component*>& ikComponents);
  void Apply(NpcOptimizationState level);
  void Restore();

 private:
  struct Solver {
    engine::Ref<engine::Component> component;
    bool wasEnabled = false;
  };
  void Capture();

  engine::Ref<NpcAnimator> _animator;
  std::vector<Solver> _ikComponents;
  NpcAnimator::Culling _animatorCullingMode = {};
  bool _animatorEnabled = false, _stateCaptured = false;
};

}  // namespace npc
