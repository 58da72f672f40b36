/*
 * Measures models in the world, as boxes or as single points. The boxes come from a model's own
 * bounds, placed by its node; CornersBelow walks the vertices of the first level instead and so
 * can follow the bones.
 */
#include "engine/render/world_bounds.h"

#include <array>

#include "engine/render/mesh_renderer.h"
#include "engine/render/painters/model_level.h"
#include "engine/render/painters/scene_view.h"
#include "engine/scene/node.h"

namespace engine {

Bounds WorldBounds(const MeshRenderer& renderer) {
  Bounds world;
  if (!renderer.GetModel() || renderer.GetModel()->GetBounds().IsEmpty()) return world;
  const Bounds& own = renderer.GetModel()->GetBounds();
  for (int i = 0; i < 8; ++i) {
    // The bits of i choose min or max on each axis: 5 takes max x, min y and max z. A turned box
    // can reach furthest with any of the eight.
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

std::vector<Vec3> CornersBelow(const Node& node) {
  std::vector<Vec3> corners;
  for (const MeshRenderer* renderer : node.GetBelow<MeshRenderer>()) {
    if (!renderer->IsEnabled() || !renderer->GetModel()) continue;
    const auto* skinned = dynamic_cast<const SkinnedRenderer*>(renderer);
    std::array<Matrix, Skeletons::kBones> moves;
    for (size_t i = 0; skinned && i < moves.size(); ++i) moves[i] = Skeletons::Move(*skinned, i);
    const Matrix place = PlaceOf(renderer->GetNode());
    // A skinned vertex is placed by the matrix of its bone, whose index is in kind[2], and not by
    // `place`.
    for (const Model::Level::Packed& vertex : renderer->GetModel()->Levels()[0]->vertices)
      corners.push_back((skinned ? moves[vertex.kind[2]] : place).Point(vertex.position));
  }
  return corners;
}

}  // namespace engine
