/*
 * Turns an animator and a list of components down by level and later puts them back as they were.
 * Apply takes a snapshot before it changes anything and Restore writes it back, with
 * _stateCaptured pairing the two. Levels can therefore follow one another without a Restore
 * between them.
 */
#include "game/npc/units/animation_optimization_context.h"

namespace npc {

void AnimationOptimizationContext::Bind(NpcAnimator* animator,
                                        const std::vector<engine::Component*>& ikComponents) {
  *this = {};
  // The old snapshot is gone by now, unwritten, so a Restore that is due has to come before Bind.
  _animator = animator;
  for (engine::Component* component : ikComponents) _ikComponents.push_back({component});
}

void AnimationOptimizationContext::Capture() {
  // A second capture would record the state already turned down and lose the real one.
  if (std::exchange(_stateCaptured, true)) return;
  if (_animator) _animatorEnabled = _animator->IsEnabled(), _animatorCullingMode = _animator->culling;
  for (Solver& solver : _ikComponents) solver.wasEnabled = solver.component && solver.component->IsEnabled();
}

void AnimationOptimizationContext::Apply(NpcOptimizationState level) {
  if (level == NpcOptimizationState::Undefined || level == NpcOptimizationState::None) return Restore();
  Capture();
  for (Solver& solver : _ikComponents) {
    if (solver.component) solver.component->SetEnabled(false);
  }
  if (!_animator) return;
  // An animator that was off before stays off at each level.
  _animator->SetEnabled(level != NpcOptimizationState::Full && _animatorEnabled);
  _animator->culling =
      level == NpcOptimizationState::Medium ? NpcAnimator::Culling::KeepsTime : NpcAnimator::Culling::Stops;
}

void AnimationOptimizationContext::Restore() {
  if (!std::exchange(_stateCaptured, false)) return;
  if (_animator) _animator->SetEnabled(_animatorEnabled), _animator->culling = _animatorCullingMode;
  for (Solver& solver : _ikComponents) {
    if (solver.component) solver.component->SetEnabled(solver.wasEnabled);
  }
}

}  // namespace npc
