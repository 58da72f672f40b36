/*
 * Gathers the parts of a node that can be culled and reports the entity to the culling handler.
 * The constructor takes stock once, so parts added later aren't included. OnCreated registers the
 * entity if it has a living part, and OnDestroyed takes it out again.
 */
#include "game/world/culling/culling_entity.h"

#include <algorithm>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/nav/nav_obstacle.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/effects.h"
#include "engine/render/mesh_renderer.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/world/culling/culling_handler.h"
#include "game/world/culling/culling_settings.h"

namespace world {
namespace {

// Turns the plain pointers found into references that can tell when their component has been
// destroyed.
template <class T>
std::vector<engine::Ref<T>> AllBelow(const engine::Node& node) {
  std::vector<T*> found = node.GetBelow<T>(true);
  return {found.begin(), found.end()};
}

// Null while no game is being played; both callers check for it.
CullingHandler* Handler() {
  return scene::GamePlayHandler::Instance ? scene::GamePlayHandler::Instance->CullingHandler : nullptr;
}

}  // namespace

CullingEntity& CullingEntity::AddTo(engine::Node& node, const std::string& settingsKey) {
  auto& settings = engine::TheContent().Require<AutoCullingSettings>(settingsKey);
  // The entity keeps only a pointer to the settings, so they must outlive it.
  return node.AddComponent<CullingEntity>(&settings, node);
}

CullingEntity::CullingEntity(const AutoCullingSettings* settings, const engine::Node& parts)
    : settings(settings),
      colliders(AllBelow<engine::Collider>(parts)),
      bodies(AllBelow<engine::RigidBody>(parts)),
      obstacles(AllBelow<engine::NavObstacle>(parts)),
      renderers(AllBelow<engine::MeshRenderer>(parts)) {
  // The pointer leads into the light itself, to its alpha, and is valid only as long as the light
  // lives; check the reference before using it.
  for (auto* glow : parts.GetBelow<engine::GlowSprite>(true)) lights.push_back({glow, &glow->color.a});
  for (auto* pool : parts.GetBelow<engine::GroundLight>(true)) lights.push_back({pool, &pool->color.a});
}

bool CullingEntity::HasComponents() const {
  auto any = [](const auto& all) {
    // References to destroyed parts don't count, so full lists can still give false.
    return std::ranges::any_of(all, [](auto& one) { return one.IsAlive(); });
  };
  return any(colliders) || any(bodies) ||
         std::ranges::any_of(lights, [](const CulledLight& one) { return one.light.IsAlive(); }) ||
         any(obstacles) || any(renderers);
}

void CullingEntity::OnCreated() {
  if (Handler() && HasComponents()) Handler()->Register(this);
}

void CullingEntity::OnDestroyed() {
  if (Handler()) Handler()->Unregister(*this);
}

}  // namespace world
