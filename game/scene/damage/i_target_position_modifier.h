#pragma once

#include "engine/math/vec.h"

namespace scene {

// Where to aim at something whose own place is no good mark.
class ITargetPositionModifier {
 public:
  virtual ~ITargetPositionModifier() = default;
  virtual bool IsAlive() const = 0;
  virtual engine::Vec3 GetHeightPositionModifier() const = 0;  // a point of the world
  virtual engine::Vec3 GetTargetPosition(engine::Vec3 viewPoint) const = 0;
};

}  // namespace scene
