/*
 * Keeps this node on the pose of its target, and hands aiming questions to the modifier and hits
 * to _damage, with a fallback where there is none.
 */
#include "game/player/health/player_ai_target.h"

#include "engine/scene/node.h"

namespace player {

using engine::Vec3;

void PlayerAITarget::OnUpdate() {
  // Without a target the node keeps its last pose.
  if (_target) GetNode().SetPose(_target->Position(), _target->Rotation());
}

Vec3 PlayerAITarget::GetHeightPositionModifier() const {
  return HasModifier() ? _modifier->GetHeightPositionModifier() : GetNode().Position();
}
Vec3 PlayerAITarget::GetTargetPosition(Vec3 viewPoint) const {
  return HasModifier() ? _modifier->GetTargetPosition(viewPoint) : GetNode().Position();
}

bool PlayerAITarget::DoDamage(int amount, engine::Node* attacker, bool criticalHit) {
  // False, too, when nothing is set to take the hits.
  return _damage && _damage->DoDamage(amount, attacker, criticalHit);
}

engine::Node* PlayerAITarget::GetLastAttacker() const {
  throw engine::InvalidOperation("PlayerAITarget doesn't allow GetLastAttacker");
}
void PlayerAITarget::ResetHealth() { throw engine::InvalidOperation("PlayerAITarget doesn't allow Reset"); }

}  // namespace player
