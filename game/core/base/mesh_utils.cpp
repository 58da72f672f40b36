#include "game/core/base/mesh_utils.h"

#include "engine/render/mesh_renderer.h"
#include "engine/render/world_bounds.h"
#include "engine/scene/node.h"

namespace core {

using engine::Vec3;

bool MeshUtils::IsValidRenderer(const engine::Component* renderer) {
  return dynamic_cast<const engine::MeshRenderer*>(renderer) != nullptr;
}

Vec3 MeshUtils::GetModelLocalCenter(const engine::Node& root, Vec3 fallback) {
  auto renderers = root.GetBelow<engine::MeshRenderer>();
  if (renderers.empty()) return fallback;
  engine::Bounds all = engine::Bounds::FromCenter(root.Position(), Vec3::One());
  for (const engine::MeshRenderer* renderer : renderers) {
    if (engine::Bounds own = engine::WorldBounds(*renderer); !own.IsEmpty()) all.Add(own);
  }
  return root.ToLocal(all.Center());
}

}  // namespace core
