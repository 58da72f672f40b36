#include "game/map/radar/map_tiles.h"

#include <algorithm>

#include "engine/async/background.h"
#include "game/map/radar/radar_map_data.h"
#include "game/world/city/city.h"
#include "game/world/city/pieces/map_picture.h"

namespace map {
namespace {

constexpr int kBytesAPixel = 4;

bool IsOneColor(const world::MapPicture& picture) {
  return std::equal(picture.pixels.begin() + kBytesAPixel, picture.pixels.end(), picture.pixels.begin());
}

// The street comes first: the tiles take the time that its making leaves.
engine::Task<engine::TextureRef> Draw(std::shared_ptr<const world::City> city, world::Area area, int pixels) {
  return engine::InBackground([=]() -> engine::TextureRef {
    world::MapPicture picture = world::DrawMap(city->Plan(), area, pixels, pixels);
    if (city->IsWater(area.Center()) && IsOneColor(picture)) return nullptr;
    return engine::Texture::FromPixels(pixels, pixels, engine::Texture::ToRuns(picture.pixels),
                                       engine::Texture::Format::Runs);
  });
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
