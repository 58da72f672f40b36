#pragma once

#include "engine/scene/node.h"

namespace engine {
class LineRenderer;
}

namespace weapons {

// Shows where a mounted weapon aims.
class LaserLine : public engine::Component {
 public:
  engine::Ref<engine::LineRenderer> lineRenderer;  // without one it makes a red one for itself

  void Draw(engine::Vec3 start, engine::Vec3 end);
  void StopDrawing();

  void OnCreated() override;
  void OnDisabled() override { StopDrawing(); }
};

}  // namespace weapons
