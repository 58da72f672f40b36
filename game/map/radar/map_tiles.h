#pragma once
// The pictures of the map, drawn from the city's plan on a worker when they are first asked for, and then kept for
// all who show them. The scene has one.

#include <map>
#include <memory>

#include "engine/async/task.h"
#include "engine/render/texture.h"
#include "engine/scene/component.h"

namespace world {
class City;
}  // namespace world

namespace map {

class RadarMapData;

class MapTiles : public engine::Component {
 public:
  MapTiles(std::shared_ptr<const world::City> city, const RadarMapData& data)
      : _city(std::move(city)), _data(data) {}
  // Counted from the south-west. Null where there is only open sea.
  engine::Task<engine::TextureRef> Load(int column, int row);

 private:
  std::shared_ptr<const world::City> _city;
  const RadarMapData& _data;
  std::map<std::pair<int, int>, engine::Task<engine::TextureRef>> _loads;
};

}  // namespace map
