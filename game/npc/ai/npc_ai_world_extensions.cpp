#include "game/npc/ai/npc_ai_world_extensions.h"

#include <array>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/brain/npc_brain.h"
#include "game/scene/damage/destructible.h"
#include "game/world/interactables/mechanisms/interactive_door.h"

namespace npc {

using core::TagsLayers;
using engine::Vec3;

bool LookAheadTimer::IsDue(const NpcBrain& brain, float rate, float lowRate) {
  if (brain.IsDead() || brain.IsHelpless() || brain.IsControlledByEffect()) return false;
  float delta = engine::TheClock().DeltaTime();
  _lowRateTimer += delta;
  if (_lowRateTimer >= lowRate) {
    _lowRateTimer = _timer = 0;
  } else if (!brain.senses.IsTargetObstructed()) {
    return false;
  }
  if (_timer > 0) {
    _timer -= delta;
    return false;
  }
  _timer = rate;
  return true;
}

void NpcAiDestructibleDestroyerExtension::OnUpdate() {
  constexpr float kForce = 500;
  constexpr Vec3 kKneeHeight(0, 0.4f, 0);  // a ray along the very ground would pass under a fence
  if (!_timer.IsDue(_brain, RayCastRate, RayCastLowRate)) return;
  engine::Hit hit;
  if (!engine::ThePhysics().Raycast(GetNode().Position() + kKneeHeight, GetNode().Forward(), InteractDistance,
                                    engine::LayerMask(TagsLayers::GetEyeContactObstaclesLayers()), &hit,
                                    engine::Triggers::Include)) {
    return;
  }
  auto* destructible = hit.collider->GetNode().GetInParents<scene::Destructible>();
  if (!destructible || destructible->IsDestroyed()) return;
  // One who is on his way must not take the fence for his goal.
  if (!_brain.walk.isMoving && !_brain.IsInCombat()) _brain.walk.SetDestination(hit.point - kKneeHeight);
  _brain.combat.StartMeleeAttack();
  destructible->Destruct(kForce, destructible->GetNode().Position(), &GetNode());
}

void NpcAiInteractionExtension::OnUpdate() {
  if (!_timer.IsDue(_brain, RayCastRate, RayCastLowRate)) return;
  std::array<engine::Hit, 4> hits;
  int count = engine::ThePhysics().RaycastAll(
      GetNode().Position() + HeightOffset, GetNode().Forward().Flat(), InteractDistance,
      engine::LayerMask(TagsLayers::GetInteractiveLayers()), hits, engine::Triggers::Include);
  for (const engine::Hit& hit : std::span(hits).first(size_t(count))) {
    auto* door = hit.collider->GetNode().GetInParents<world::InteractiveDoor>();
    if (!door) continue;
    // He leaves a locked one alone, or the player would be told that he lacks the key.
    if (!door->IsOpened() && !door->IsLocked()) door->Interact();
    return;
  }
}

}  // namespace npc
