#pragma once
// Colours that the shapes of the world share.

#include <cstdint>

#include "engine/math/vec.h"

namespace world {

constexpr uint32_t kTrim = 0xF7F3E8, kDark = 0x3A4256, kMetal = 0x5E6B78, kStone = 0xC9BFAE, kWood = 0xC98F5E,
                   kDarkWood = 0x8A6244, kGlass = 0x7FB2CF, kRoofFlat = 0xD9CDB8, kGreen = 0x3F7F7A,
                   kLampLight = 0xFFDEAC, kWarm = 0xFFB35C;
constexpr uint32_t kLeaves[] = {0x5FA35B, 0x79B552, 0x4C9468};
constexpr uint32_t kBright[] = {0xE4572E, 0x2E86AB, 0xFFC531, 0x1F9E89};

constexpr uint32_t Rgb(engine::Color c) {
  auto part = [](float v) { return uint32_t((v < 0 ? 0 : v > 1 ? 1 : v) * 255 + 0.5f); };
  return part(c.r) << 16 | part(c.g) << 8 | part(c.b);
}
constexpr uint32_t Blend(uint32_t a, uint32_t b, float t) {
  return Rgb(engine::Color::Lerp(engine::Color::Hex(a), engine::Color::Hex(b), t));
}

// The colour, or a light one where it would not show on the ground.
constexpr uint32_t ReadableOn(uint32_t ground, uint32_t color) {
  auto light = [](uint32_t c) {
    return float(c >> 16 & 255) * 0.3f + float(c >> 8 & 255) * 0.59f + float(c & 255) * 0.11f;
  };
  float difference = light(color) - light(ground);
  return difference * difference > 70 * 70 ? color : light(ground) > 170 ? kDark : 0xFFF3D0;
}

}  // namespace world
