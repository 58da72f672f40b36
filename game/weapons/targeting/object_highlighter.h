#pragma once

#include "engine/scene/node.h"

namespace engine {
class MeshRenderer;
}

namespace weapons {

// Outlines the one thing that is meant: that a TargetFinder has locked on, or that the player would take.
class ObjectHighlighter : public engine::Component {
 public:
  engine::Color profile = engine::Color::Hex(0xE23D3D);
  float width = 0.0045f;  // as a share of the picture's height

  void Highlight(engine::Node* target);  // nothing for none
  void HighlightOff();
  void OnDisabled() override { HighlightOff(); }

 private:
  engine::Ref<engine::MeshRenderer> _last;
};

}  // namespace weapons
