#pragma once
// Shows a model at its node. Nodes with the same model are drawn together.

#include "engine/math/matrix.h"
#include "engine/render/model.h"
#include "engine/scene/component.h"

namespace engine {

class Material;

class MeshRenderer : public Component {
 public:
  explicit MeshRenderer(ModelRef model = nullptr, Color tint = {}) : tint(tint), _model(std::move(model)) {}

  const ModelRef& GetModel() const { return _model; }
  void SetModel(ModelRef model);

  const Material* material = nullptr;  // null: as the model is painted
  Vec3 pivot;  // of a part, in the coordinates of its whole model: so a pattern runs on over all parts
  Color tint;  // for the parts painted with the tint; alpha below 1 lets the world shine through the whole
  bool castsShadow = true;
  bool shadowOnly = false;         // casts a shadow but is not seen
  float drawDistance = 0;          // m; 0: what the model says
  bool givesWayToTheView = false;  // turns see-through while it hides the camera's subject
  float contactShade = 0;          // m: radius of the soft shade under people and cars; 0: none
  float glow = 1;                  // strength of lamps and neon in it
  Color outline{1, 1, 1, 0};       // a rim around it, unless alpha is 0; dear, so for one marked thing only
  float outlineWidth = 0.0045f;    // as a share of the picture's height
  Color emission{0, 0, 0};         // linear light, up to 4, that is added all over it while it is near

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  ModelRef _model;
  int _index = -1;
};

// A model that bones move. The mesh is built in the rest pose, and each vertex names its bone (0..63).
class SkinnedRenderer : public MeshRenderer {
 public:
  using MeshRenderer::MeshRenderer;
  // The nodes that are the bones, in the order of their numbers, as they stand now: in the rest pose.
  void SetBones(std::vector<Ref<Node>> bones);
  const std::vector<Ref<Node>>& Bones() const { return _bones; }

 private:
  friend class Skeletons;
  std::vector<Ref<Node>> _bones;
  std::vector<Matrix> _restInverse;  // from the renderer's node into the bone
};

}  // namespace engine
