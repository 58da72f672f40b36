/*
 * Merges the meshes below each target into one for each material when the component starts.
 * Combine gathers the parts into batches, switches their renderers off and then makes one new node
 * for each batch.
 */
#include "game/world/culling/mesh_combiner.h"

#include <algorithm>

#include "engine/model/mesh_builder.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"

namespace world {
namespace {

using engine::Matrix;
using engine::Node;

struct Batch {
  const engine::Material* material;
  engine::MeshBuilder merged{};
};

// One mesh has only one tint, so each part's goes into its corners.
engine::Mesh Tinted(engine::Mesh mesh, engine::Color tint) {
  const float shares[] = {tint.r, tint.g, tint.b};
  for (engine::Vertex& vertex : mesh.vertices) {
    // Only corners with 0 in the fourth byte take the tint; 255 marks them as done. A channel of
    // 200 with a share of 0.5 becomes 100.
    if (vertex.color[3] != 0) continue;
    for (size_t i = 0; i < 3; ++i)
      vertex.color[i] = uint8_t(float(vertex.color[i]) * std::clamp(shares[i], 0.0f, 1.0f));
    vertex.color[3] = 255;
  }
  return mesh;
}

void Combine(const Node& target) {
  // The result stands at the target's pose, so the parts are merged as they are seen from there.
  Matrix intoTarget = Matrix::FromPose(target.Position(), target.Rotation(), engine::Vec3::One()).Inverse();
  std::vector<Batch> batches;
  for (const MeshHolder* holder : target.GetBelow<MeshHolder>()) {
    const Node& part = holder->GetNode();
    auto* renderer = part.GetComponent<engine::MeshRenderer>();
    if (!renderer) continue;
    auto found = std::ranges::find(batches, renderer->material, &Batch::material);
    // The reference holds only until the next batch is added, so it is looked up afresh for each
    // part.
    Batch& batch = found != batches.end() ? *found : batches.emplace_back(Batch{renderer->material});
    auto place =
        batch.merged.At(intoTarget * Matrix::FromPose(part.Position(), part.Rotation(), part.Scale()));
    batch.merged.Add(Tinted(*holder->mesh, renderer->tint));
    // Otherwise the part would be drawn twice, once by itself and once in the merged mesh.
    renderer->SetEnabled(false);
  }
  for (Batch& batch : batches) {
    Node& whole = Node::Create(target.name, target.GetScene());
    whole.layer = target.layer;
    // No scale is set: the matrix above left the target's out, so it is already in the merged
    // corners.
    whole.SetPose(target.Position(), target.Rotation());
    auto& holder = whole.AddComponent<MeshHolder>(std::make_shared<const engine::Mesh>(batch.merged.Take()));
    auto model = engine::Model::Make(*holder.mesh, {.simplify = false});
    whole.AddComponent<engine::MeshRenderer>(model).material = batch.material;
  }
}

}  // namespace

void MeshCombiner::OnStarted() {
  for (auto& target : targets) {
    if (target) Combine(*target);
  }
}

}  // namespace world
