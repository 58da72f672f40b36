#pragma once
// Many still things under one node: a piece of the city with its houses, lamps and trees. Cheaper than a node
// for each: culled together, drawn together, and their shadows are kept.

#include <memory>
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

// The shine around a lamp, in place of a GlowSprite of its own.
struct LampGlow {
  Vec3 position;
  Color color;          // as strong as it shines; linear
  float radius = 1;     // m; 0: only its reflection is seen, as of a shop window
  bool streak = false;  // strong enough for a long reflection on the asphalt
  bool alsoByDay = false;
};

// An upright box that the batch's models fill, as the walls of a house do, and that stands on the ground. What it hides is
// not drawn.
struct SolidBlock {
  Vec3 foot;  // the middle of its floor
  float yaw = 0;
  Vec3 size;
};

class StaticBatch : public Component {
 public:
  StaticBatch();
  ~StaticBatch() override;
  // While it is switched off; what is added later is seen when it is switched on again.
  void Add(ModelRef model, const ModelCopy& copy = {}, bool castsShadow = true);
  void Add(ModelRef model, const std::vector<ModelCopy>& copies, bool castsShadow = true);
  void Add(const LampGlow& glow);
  void Add(const SolidBlock& block);  // the node must stand upright, at its own size

  void OnEnabled() override;
  void OnDisabled() override;

  struct Group;  // engine/render/painters/scene_view.h, for the renderer
  const std::vector<std::unique_ptr<Group>>& Groups() const { return _groups; }
  const std::vector<LampGlow>& Glows() const { return _worldGlows; }
  const std::vector<SolidBlock>& Blocks() const { return _worldBlocks; }
  const Bounds& GetBounds() const { return _bounds; }

 private:
  std::vector<std::unique_ptr<Group>> _groups;
  std::vector<LampGlow> _glows, _worldGlows;
  std::vector<SolidBlock> _blocks, _worldBlocks;
  Bounds _bounds;
};

}  // namespace engine
