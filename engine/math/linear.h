#pragma once
// The screen's colours as light, whose parts can be added up.

#include "engine/math/vec.h"

namespace engine {

inline float ToLinear(float part) { return std::pow(Clamp01(part), 2.2f); }
inline Vec3 ToLinear(const Color& color) { return {ToLinear(color.r), ToLinear(color.g), ToLinear(color.b)}; }
// May be above 1.
inline Color ToLinear(const Color& color, float strength) {
  const Vec3 light = ToLinear(color) * strength;
  return {light.x, light.y, light.z};
}

}  // namespace engine
