#pragma once
// A track on the city's map, as the menu shows it.

#include <span>

#include "engine/async/task.h"
#include "engine/ui/make.h"
#include "game/minigames/races/tracks/race_route.h"

namespace map {
class RadarPathGraphic;
class RadarPlaceIconData;
}  // namespace map

namespace minigames {

class RacesUIConfig;

struct RaceMapFrame {
  engine::Vec2 Center;  // metres east and north
  float PixelsPerMeter = 1;
  engine::Vec2 Project(engine::Vec3 world) const {
    return (engine::Vec2(world.x, world.z) - Center) * PixelsPerMeter;
  }
};

struct RaceMapProjection {
  static RaceMapFrame Fit(std::span<const engine::Vec3> points, engine::Vec2 size, float padding);
  // Without the points that lie nearer than this to the line between the others.
  static std::vector<engine::Vec2> Simplify(std::span<const engine::Vec2> points, float tolerance);
};

class RaceRouteMapView : public engine::Component {
 public:
  static engine::make::Element Make(const RacesUIConfig& config, engine::Vec2 size);
  RaceRouteMapView(const RacesUIConfig* config, engine::Vec2 size) : _config(*config), _size(size) {}

  void ShowRoute(const RaceRoute& route);
  void ClearRoute();

 private:
  void AddLine(const RaceRoute& route, const RaceMapFrame& frame);
  void AddMarker(const char* name, engine::Vec2 at, const map::RadarPlaceIconData& icon);
  static engine::Task<> LoadTiles(engine::Ref<engine::Node> cityMap, const RacesUIConfig* config,
                                  RaceMapFrame frame, engine::Vec2 size);

  const RacesUIConfig& _config;
  const engine::Vec2 _size;
  engine::Ref<engine::Node> _content;
};

}  // namespace minigames
