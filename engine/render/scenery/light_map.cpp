#include "engine/render/scenery/light_map.h"

namespace engine {
namespace {

constexpr float kTexel = LightTile::kTexel;
constexpr int kMargin = 8;  // texels: shade is blurred, so the work begins outside of the tile

// The tile and its margin.
class Bake {
 public:
  explicit Bake(const LightTile& tile)
      : _width(tile.size + 2 * kMargin),
        _left(float(tile.x - kMargin) * kTexel),
        _low(float(tile.z - kMargin) * kTexel),
        _shade(size_t(_width) * size_t(_width)),
        _light(_shade.size()) {}

  void Add(const TownShade& shade) {
    const Rect& area = shade.area;
    if (area.Right() < _left || area.Top() < _low) return;
    for (int z = Row(area.y); z < std::min(_width, Row(area.Top()) + 1); ++z) {
      for (int x = Column(area.x); x < std::min(_width, Column(area.Right()) + 1); ++x) {
        float& at = _shade[Index(x, z)];
        at = std::max(at, shade.strength);
      }
    }
  }

  void Add(const TownLamp& lamp) {
    const float reach = lamp.radius * 3;
    const Vec3 light(lamp.light.r, lamp.light.g, lamp.light.b);
    for (int z = Row(lamp.position.z - reach); z < Row(lamp.position.z + reach); ++z) {
      for (int x = Column(lamp.position.x - reach); x < Column(lamp.position.x + reach); ++x) {
        const float dx = _left + (float(x) + 0.5f) * kTexel - lamp.position.x;
        const float dz = _low + (float(z) + 0.5f) * kTexel - lamp.position.z;
        const float square = (dx * dx + dz * dz) / (lamp.radius * lamp.radius);
        if (square >= 9) continue;
        const float fall = 1 - square / 9;
        _light[Index(x, z)] += light * (fall * fall / (1 + square * 1.6f));
      }
    }
  }

  void BlurShade() {
    for (int reach : {3, 2, 2}) {
      BlurShade(reach, false);
      BlurShade(reach, true);
    }
  }

  std::vector<uint8_t> Pixels() const {
    const int size = _width - 2 * kMargin;
    std::vector<uint8_t> pixels;
    pixels.reserve(size_t(size) * size_t(size) * 4);
    for (int z = kMargin; z < kMargin + size; ++z) {
      for (int x = kMargin; x < kMargin + size; ++x) {
        const size_t i = Index(x, z);
        for (float part : {_light[i].x, _light[i].y, _light[i].z})
          pixels.push_back(uint8_t(Clamp01(std::sqrt(part / 2)) * 255));
        pixels.push_back(uint8_t(Clamp01(1 - _shade[i]) * 255));
      }
    }
    return pixels;
  }

 private:
  size_t Index(int x, int z) const { return size_t(z) * size_t(_width) + size_t(x); }
  int Column(float x) const { return Clamp(int(std::floor((x - _left) / kTexel)), 0, _width); }
  int Row(float z) const { return Clamp(int(std::floor((z - _low) / kTexel)), 0, _width); }

  // Along every row or column: each texel becomes the mean of those around it, whose sum moves on with it.
  void BlurShade(int reach, bool down) {
    std::vector<float> blurred(_shade.size());
    for (int line = 0; line < _width; ++line) {
      auto at = [&](int i) {
        i = Clamp(i, 0, _width - 1);
        return down ? Index(line, i) : Index(i, line);
      };
      float sum = 0;
      for (int i = -reach; i <= reach; ++i) sum += _shade[at(i)];
      for (int i = 0; i < _width; ++i) {
        blurred[at(i)] = sum / float(2 * reach + 1);
        sum += _shade[at(i + reach + 1)] - _shade[at(i - reach)];
      }
    }
    _shade.swap(blurred);
  }

  const int _width;         // texels along each side
  const float _left, _low;  // m: its corner
  std::vector<float> _shade;
  std::vector<Vec3> _light;
};

}  // namespace

LightTile BakeLightTile(Vec2 corner, float size, const std::vector<TownLamp>& lamps,
                        const std::vector<TownShade>& shades) {
  LightTile tile;
  tile.x = int(std::floor(corner.x / kTexel + 0.5f));
  tile.z = int(std::floor(corner.y / kTexel + 0.5f));
  tile.size = int(std::ceil(size / kTexel));
  Bake bake(tile);
  for (const TownShade& shade : shades) bake.Add(shade);
  bake.BlurShade();
  for (const TownLamp& lamp : lamps) bake.Add(lamp);
  tile.pixels = bake.Pixels();
  return tile;
}

}  // namespace engine
