#pragma once

#include "engine/scene/node.h"

namespace engine {
class MeshRenderer;
}

namespace weapons {

// Outlines the one thing that a TargetFinder has locked on.
class ObjectHighlighter : public engine::Component {
 public:
  engine::Color profile = engine::Color::Hex(0xE23D3D);

  void Highlight(engine::Node* target);  // nothing for none
  void HighlightOff();
  void OnDisabled() override { HighlightOff(); }

 private:
  engine::Ref<engine::MeshRenderer> _last;
};

}  // namespace weapons
