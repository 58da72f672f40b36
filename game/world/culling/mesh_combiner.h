#pragma once

#include <memory>
#include <vector>

#include "engine/model/mesh.h"
#include "engine/scene/component.h"

namespace world {

// Beside a MeshRenderer: the triangles of its model, which a model does not give back.
class MeshHolder : public engine::Component {
 public:
  explicit MeshHolder(std::shared_ptr<const engine::Mesh> mesh) : mesh(std::move(mesh)) {}
  const std::shared_ptr<const engine::Mesh> mesh;
};

// For decoration that never moves. Before its first frame it replaces the meshes below each target by one for each
// material, on a node of the target's name at the top of the scene.
class MeshCombiner : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Node>> targets;
  void OnStarted() override;
};

// Marks what is to stay as it is when meshes are merged ahead of time.
class KeepOnBake : public engine::Component {};

}  // namespace world
