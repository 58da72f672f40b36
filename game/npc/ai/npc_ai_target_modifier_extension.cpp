#include "game/npc/ai/npc_ai_target_modifier_extension.h"

#include "engine/physics/collider.h"
#include "engine/scene/node.h"
#include "game/vehicles/physics/vehicle_part.h"

namespace npc {

using engine::Vec3;

NpcAiTargetModifierExtension::NpcAiTargetModifierExtension(engine::Collider& targetCollider,
                                                           float heightOffset)
    : heightOffset(heightOffset), _targetCollider(targetCollider) {}

bool NpcAiTargetModifierExtension::IsAlive() const { return !GetNode().IsBeingDestroyed(); }

Vec3 NpcAiTargetModifierExtension::GetHeightPositionModifier() const { return GetNode().Up() * heightOffset; }

Vec3 NpcAiTargetModifierExtension::GetTargetPosition(Vec3 viewPoint) const {
  Vec3 middle = GetNode().Position();
  engine::Bounds bounds = _targetCollider ? _targetCollider->GetBounds() : engine::Bounds();
  if (bounds.IsEmpty()) return middle + GetHeightPositionModifier();  // its collider is off
  // A ray right along the top or the bottom would miss.
  float margin = std::min(insideOffset, bounds.Extents().y);
  middle.y = engine::Clamp(viewPoint.y, bounds.min.y + margin, bounds.max.y - margin);
  Vec3 outwards = (viewPoint - middle).Flat().Normalized();
  engine::Hit hit;
  if (outwards == Vec3() ||
      !_targetCollider->Raycast(middle + outwards * MaxRayLength, -outwards, MaxRayLength, &hit)) {
    return middle;
  }
  return middle + outwards * (MaxRayLength - hit.distance - insideOffset);
}

// People strike and shoot at the side of a vehicle's body, which is its first box.
static const vehicles::VehiclePart part("Target of people", [](vehicles::VehicleBuild& build) {
  if (auto* body = build.collision.GetFirstBelow<engine::Collider>(true)) {
    build.root.AddComponent<NpcAiTargetModifierExtension>(*body);
  }
});

}  // namespace npc
