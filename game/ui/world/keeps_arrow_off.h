#pragma once

#include <vector>

#include "engine/math/vec.h"
#include "engine/scene/component.h"

namespace engine {
class Camera;
}

namespace ui {

// Beside a text on a sheet in the world: the arrow that leads him makes room for it.
class KeepsArrowOff : public engine::Component {
 public:
  // Pixels from there to the nearest of them that he sees.
  static float DistanceFrom(engine::Vec2 pixels, const engine::Camera& camera);
  void OnEnabled() override { _active.push_back(this); }
  void OnDisabled() override { std::erase(_active, this); }

 private:
  static inline std::vector<KeepsArrowOff*> _active;
};

}  // namespace ui
