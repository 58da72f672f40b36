#pragma once
// An arrow that floats above somebody's head.

#include "engine/scene/node.h"

namespace adventures {

struct AdventureArrowSettings;

class AdventureArrow {
 public:
  // An empty one without settings, their template or a target.
  static AdventureArrow Create(const AdventureArrowSettings* settings, engine::Node* parent,
                               engine::Node* target);
  static float HeightOf(const engine::Node& target);  // metres from its place to its top

  void SetVisible(bool visible);
  void Release();

 private:
  engine::Ref<engine::Node> _holder;
};

}  // namespace adventures
