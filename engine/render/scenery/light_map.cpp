#include "engine/render/scenery/light_map.h"

namespace engine {

LightTile BakeLightTile(Vec2 corner, float size, const std::vector<TownLamp>& lamps,
                        const std::vector<TownShade>& shades) {
  constexpr float texel = LightTile::kTexel;
  LightTile tile;
  tile.x = int(std::floor(corner.x / texel + 0.5f));
  tile.z = int(std::floor(corner.y / texel + 0.5f));
  tile.size = int(std::ceil(size / texel));
  // Shade is blurred, so the work begins a few texels outside.
  const int margin = 8, width = tile.size + 2 * margin;
  auto index = [&](int x, int z) { return size_t(z) * size_t(width) + size_t(x); };
  float left = float(tile.x - margin) * texel, low = float(tile.z - margin) * texel;
  auto column = [&](float x) { return Clamp(int(std::floor((x - left) / texel)), 0, width); };
  auto row = [&](float z) { return Clamp(int(std::floor((z - low) / texel)), 0, width); };

  std::vector<float> shade(size_t(width) * size_t(width)), blurred(shade.size());
  for (const TownShade& s : shades) {
    for (int z = row(s.area.y); z < std::min(width, row(s.area.Top()) + 1); ++z) {
      for (int x = column(s.area.x); x < std::min(width, column(s.area.Right()) + 1); ++x) {
        if (s.area.Right() < left || s.area.Top() < low) continue;
        float& at = shade[index(x, z)];
        at = std::max(at, s.strength);
      }
    }
  }
  for (int pass = 0; pass < 3; ++pass) {
    int reach = pass == 0 ? 3 : 2;
    for (bool down : {false, true}) {
      for (int a = 0; a < width; ++a) {
        auto at = [&](int i) {
          return index(down ? a : Clamp(i, 0, width - 1), down ? Clamp(i, 0, width - 1) : a);
        };
        float sum = 0;
        for (int i = -reach; i <= reach; ++i) sum += shade[at(i)];
        for (int i = 0; i < width; ++i) {
          blurred[at(i)] = sum / float(2 * reach + 1);
          sum += shade[at(i + reach + 1)] - shade[at(i - reach)];
        }
      }
      shade.swap(blurred);
    }
  }

  std::vector<Vec3> light(shade.size());
  for (const TownLamp& lamp : lamps) {
    float reach = lamp.radius * 3;
    for (int z = row(lamp.position.z - reach); z < row(lamp.position.z + reach); ++z) {
      for (int x = column(lamp.position.x - reach); x < column(lamp.position.x + reach); ++x) {
        float dx = left + (float(x) + 0.5f) * texel - lamp.position.x;
        float dz = low + (float(z) + 0.5f) * texel - lamp.position.z;
        float square = (dx * dx + dz * dz) / (lamp.radius * lamp.radius);
        if (square >= 9) continue;
        float fall = 1 - square / 9;
        light[index(x, z)] +=
            Vec3(lamp.light.r, lamp.light.g, lamp.light.b) * (fall * fall / (1 + square * 1.6f));
      }
    }
  }

  tile.pixels.resize(size_t(tile.size) * size_t(tile.size) * 4);
  uint8_t* out = tile.pixels.data();
  for (int z = 0; z < tile.size; ++z) {
    for (int x = 0; x < tile.size; ++x) {
      size_t i = index(x + margin, z + margin);
      for (float part : {light[i].x, light[i].y, light[i].z})
        *out++ = uint8_t(Clamp01(std::sqrt(part / 2)) * 255);
      *out++ = uint8_t(Clamp01(1 - shade[i]) * 255);
    }
  }
  return tile;
}

}  // namespace engine
