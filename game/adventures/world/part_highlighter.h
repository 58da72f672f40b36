#pragma once
// Gives a part a rim when the player comes near.

#include <unordered_map>

#include "engine/math/vec.h"
#include "engine/scene/node.h"

namespace engine {
class MeshRenderer;
}

namespace adventures {

struct PartHighlight;

class PartHighlighter {
 public:
  // A model of none is left out.
  void Apply(engine::Node* model, const PartHighlight& highlight, engine::Vec3 player);
  void Clear(engine::Node* model);
  void Reset() { _effects.clear(); }

 private:
  engine::MeshRenderer* EffectOf(engine::Node& model);

  std::unordered_map<engine::Ref<engine::Node>, engine::Ref<engine::MeshRenderer>> _effects;
};

}  // namespace adventures
