#pragma once

#include <limits>

#include "engine/math/vec.h"

namespace core {

class VectorUtils {
 public:
  static constexpr engine::Vec3 ToV3(float f) { return {f, f, f}; }
  static constexpr engine::Vec3 GetYawDirection(engine::Vec3 from, engine::Vec3 to) {
    return (to - from).Flat();
  }
  // False, and no turn, when the direction is none.
  static bool TryGetYawLookRotation(engine::Vec3 direction, engine::Quat& rotation) {
    bool hasDirection = direction.SqrLength() > std::numeric_limits<float>::denorm_min();
    rotation = hasDirection ? engine::Quat::LookRotation(direction) : engine::Quat();
    return hasDirection;
  }
};

}  // namespace core
