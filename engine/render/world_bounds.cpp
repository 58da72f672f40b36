#include "engine/render/world_bounds.h"

#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"

namespace engine {

Bounds WorldBounds(const MeshRenderer& renderer) {
  Bounds world;
  if (!renderer.GetModel() || renderer.GetModel()->GetBounds().IsEmpty()) return world;
  const Bounds& own = renderer.GetModel()->GetBounds();
  for (int i = 0; i < 8; ++i) {
    Vec3 corner(i & 1 ? own.max.x : own.min.x, i & 2 ? own.max.y : own.min.y, i & 4 ? own.max.z : own.min.z);
    world.Add(renderer.GetNode().ToWorld(corner));
  }
  return world;
}

Bounds WorldBoundsBelow(const Node& node, bool alsoInactive) {
  Bounds world;
  for (const MeshRenderer* renderer : node.GetBelow<MeshRenderer>(alsoInactive)) {
    if (alsoInactive || renderer->IsEnabled()) world.Add(WorldBounds(*renderer));
  }
  return world;
}

}  // namespace engine
