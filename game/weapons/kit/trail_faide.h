#pragma once

#include "engine/scene/component.h"

namespace engine {
class LineRenderer;
}

namespace weapons {

// Fades the line of a shot, which stands on the same node. It starts unseen.
class TrailFaide : public engine::Component {
 public:
  static constexpr float Speed = 10;  // share of what is left, a second

  void SetEnds(engine::Vec3 from, engine::Vec3 to);
  void SetAlpha(float value);

  void OnCreated() override;
  void OnUpdate() override;

 private:
  engine::LineRenderer* _lineRenderer = nullptr;
  engine::Color _sourceStartColor, _sourceEndColor;
  float _alpha = 0;
};

}  // namespace weapons
