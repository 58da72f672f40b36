#include "game/map/radar/map_tiles.h"

#include <algorithm>

#include "game/map/radar/radar_map_data.h"
#include "game/world/city/city.h"
#include "game/world/city/pieces/map_picture.h"

namespace map {
namespace {

constexpr int kBytesAPixel = 4;

bool IsOneColor(const world::MapPicture& picture) {
  return std::equal(picture.pixels.begin() + kBytesAPixel, picture.pixels.end(), picture.pixels.begin());
}

engine::Task<engine::TextureRef> Draw(std::shared_ptr<const world::City> city, world::Area area, int pixels) {
  std::vector<uint8_t> runs = co_await engine::OnWorker([=] {
    world::MapPicture picture = world::DrawMap(city->Plan(), area, pixels, pixels);
    bool isOpenSea = city->IsWater(area.Center()) && IsOneColor(picture);
    return isOpenSea ? std::vector<uint8_t>() : engine::Texture::ToRuns(picture.pixels);
  });
  if (runs.empty()) co_return nullptr;
  co_return engine::Texture::FromPixels(pixels, pixels, std::move(runs), engine::Texture::Format::Runs);
}

}  // namespace

engine::Task<engine::TextureRef> MapTiles::Load(int column, int row) {
  if (auto known = _loads.find({column, row}); known != _loads.end()) return known->second;
  float cell = 1 / float(_data.GridSize);
  engine::Vec3 low = _data.ToWorld(engine::Vec2(float(column), float(row)) * cell);
  engine::Vec3 high = _data.ToWorld(engine::Vec2(float(column + 1), float(row + 1)) * cell);
  return _loads.emplace(std::pair(column, row), Draw(_city, {low.x, low.z, high.x, high.z}, _data.TilePixels))
      .first->second;
}

}  // namespace map
