#pragma once

#include "engine/scene/component.h"

namespace scene {

// Beside a body that floats higher or lower than things usually do.
class WaterBody : public engine::Component {
 public:
  explicit WaterBody(float density = 0.6f) : Density(density) {}
  const float Density;  // of the water's: so much of it lies under water; above 1 it sinks
};

}  // namespace scene
