#pragma once

#include "engine/math/vec.h"

namespace scene {

// Read in place of a collision's own relative velocity.
class IVirtualVelocity {
 public:
  virtual ~IVirtualVelocity() = default;
  virtual engine::Vec3 Velocity() const = 0;
};

}  // namespace scene
