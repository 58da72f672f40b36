#pragma once
// On a target: lets attackers aim at the side of its collider that faces them, instead of at its middle.

#include "engine/scene/component.h"
#include "game/scene/damage/i_target_position_modifier.h"

namespace npc {

class NpcAiTargetModifierExtension : public engine::Component, public scene::ITargetPositionModifier {
 public:
  static constexpr float MaxRayLength = 10;  // m

  explicit NpcAiTargetModifierExtension(engine::Collider& targetCollider, float heightOffset = 0);

  float heightOffset;         // m
  float insideOffset = 0.1f;  // m behind the surface

  bool IsAlive() const override;
  engine::Vec3 GetHeightPositionModifier() const override;
  engine::Vec3 GetTargetPosition(engine::Vec3 viewPoint) const override;

 private:
  engine::Ref<engine::Collider> _targetCollider;
};

}  // namespace npc
