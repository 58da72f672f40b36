#pragma once
// Many still things under one node: a piece of the city with its houses, lamps and trees. Cheaper than a node for each:
// culled together, drawn together, and their shadows are kept.

#include <vector>

#include "engine/render/model.h"
#include "engine/scene/component.h"

namespace engine {

struct ModelCopy {
  Vec3 position;  // from the node, whose pose counts when the batch is switched on
  float yaw = 0;
  Vec3 scale{1, 1, 1};
  Color tint;
};

class StaticBatch : public Component {
 public:
  void Add(ModelRef model, const ModelCopy& copy = {}, bool castsShadow = true);
  void Add(ModelRef model, const std::vector<ModelCopy>& copies, bool castsShadow = true);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend class SceneView;
  struct Group {
    ModelRef model;
    bool castsShadow;
    std::vector<ModelCopy> copies;
  };
  std::vector<Group> _groups;
  int _index = -1;
};

}  // namespace engine
