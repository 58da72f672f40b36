#pragma once
// Whether somebody who appears at a place would be seen appearing. What stands in between does not count.

#include "engine/math/vec.h"

namespace engine {
class Camera;
}

namespace adventures {

struct AdventureSight {
  static constexpr float LowProbe = 0.5f, HighProbe = 3;  // metres above the place
  static constexpr float FrameMargin = 0.15f;  // share of the picture that counts as seen around it

  static bool IsInFrame(const engine::Camera& camera, engine::Vec3 point);
  static bool IsInView(const engine::Camera& camera, engine::Vec3 place);
};

}  // namespace adventures
