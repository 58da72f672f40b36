#pragma once

#include <optional>

namespace scene {

// Where the surface of the scene's water lies.
class WaterLevel {
 public:
  static float Height() { return _height.value_or(0); }
  static bool IsKnown() { return _height.has_value(); }
  static void Set(float height) { _height = height; }
  static void Clear() { _height.reset(); }

 private:
  static inline std::optional<float> _height;
};

}  // namespace scene
