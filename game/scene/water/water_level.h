#pragma once

#include <optional>

namespace scene {

// Where the surface of the scene's water lies.
class WaterLevel {
 public:
  static constexpr float SurfaceOffset =
      0.7619314f;  // metres from the level to where the water is seen and felt
  static float SurfaceHeight() { return Height() + SurfaceOffset; }
  static float Height() { return _height.value_or(0); }
  static bool IsKnown() { return _height.has_value(); }
  static void Set(float height) { _height = height; }
  static void Clear() { _height.reset(); }

 private:
  static inline std::optional<float> _height;
};

}  // namespace scene
