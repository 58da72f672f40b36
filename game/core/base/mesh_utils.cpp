#include "game/core/base/mesh_utils.h"

#include "engine/render/mesh_renderer.h"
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
    if (!renderer->GetModel()) continue;
    const engine::Bounds& own = renderer->GetModel()->GetBounds();
    for (int corner = 0; corner < 8; ++corner) {
      all.Add(
          renderer->GetNode().ToWorld({corner & 1 ? own.max.x : own.min.x, corner & 2 ? own.max.y : own.min.y,
                                       corner & 4 ? own.max.z : own.min.z}));
    }
  }
  return root.ToLocal(all.Center());
}

}  // namespace core
