#include "game/core/base/sorting.h"

#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"

namespace core {

void Sorting::SortCollidersByDistance(engine::Vec3 point, std::vector<engine::Collider*>& colliders) {
  SortBy(colliders, [&](const engine::Collider& one) {
    bool isMesh = dynamic_cast<const engine::MeshCollider*>(&one) != nullptr;
    return engine::Vec3::Distance(point, isMesh ? one.GetNode().Position() : one.ClosestPoint(point));
  });
}

void Sorting::SortMeshRenderersByDistance(engine::Vec3 point, std::vector<engine::MeshRenderer*>& renderers) {
  SortComponentsByDistance(point, renderers);
}

}  // namespace core
