/*
 * Joins the boxes of the visible models at and below a node into one in world space, which stays
 * empty when nothing shows.
 */
#include "game/adventures/world/seen_bounds.h"

#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"

namespace adventures {

using engine::Vec3;

engine::Bounds SeenBounds(const engine::Node& node) {
  engine::Bounds all;
  for (auto* renderer : node.GetBelow<engine::MeshRenderer>()) {
    if (!renderer->IsActive() || !renderer->GetModel() || renderer->shadowOnly) continue;
    const engine::Bounds& own = renderer->GetModel()->GetBounds();
    if (own.IsEmpty()) continue;
    // A turned node can make any corner the outermost, so all eight are converted. The bits choose
    // the side: corner 5 is max x, min y, max z.
    for (int corner = 0; corner < 8; ++corner) {
      all.Add(
          renderer->GetNode().ToWorld({corner & 1 ? own.max.x : own.min.x, corner & 2 ? own.max.y : own.min.y,
                                       corner & 4 ? own.max.z : own.min.z}));
    }
  }
  return all;
}

}  // namespace adventures
