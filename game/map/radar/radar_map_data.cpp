/*
 * Maps world metres to map coordinates and back by one linear scale per axis, and reads and checks
 * the settings behind it.
 */
#include "game/map/radar/radar_map_data.h"

#include "engine/data/archive.h"

ENGINE_ASSET(map::RadarMapData);

namespace map {

engine::Vec2 RadarMapData::ToMap(engine::Vec3 world) const {
  // World z goes with the map's y. Between -1000 and 1000, x = 500 gives 0.75; places outside the
  // map are not clamped.
  return {(world.x - WorldMin.x) / (WorldMax.x - WorldMin.x),
          (world.z - WorldMin.y) / (WorldMax.y - WorldMin.y)};
}

engine::Vec3 RadarMapData::ToWorld(engine::Vec2 coordinate) const {
  return {WorldMin.x + coordinate.x * (WorldMax.x - WorldMin.x), 0,
          WorldMin.y + coordinate.y * (WorldMax.y - WorldMin.y)};
}

void RadarMapData::Fields(engine::Archive& a) {
  a("BackgroundColor", BackgroundColor)("MiniMapZoom", MiniMapZoom);
  a("FullMapZoom", FullMapZoom)("FullMapZoomMin", FullMapZoomMin)("FullMapZoomMax", FullMapZoomMax);
  a("MiniMapLineThickness", MiniMapLineThickness);
  a("MinLineThickness", MinLineThickness)("MaxLineThickness", MaxLineThickness);
  a("WorldMin", WorldMin)("WorldMax", WorldMax)("GridSize", GridSize)("TilePixels", TilePixels);
}

void RadarMapData::Check(const std::function<void(std::string)>& report) const {
  // Negated, so that a NaN is reported too; equal corners would make ToMap divide by zero.
  if (!(WorldMax.x > WorldMin.x && WorldMax.y > WorldMin.y))
    report("WorldMax must lie north-east of WorldMin");
  if (!(FullMapZoomMin > 0 && FullMapZoomMin <= FullMapZoomMax))
    report("FullMapZoomMin must be above 0 and at most FullMapZoomMax");
  if (GridSize < 0 || TilePixels < 1) report("GridSize must be 0 or more, and TilePixels 1 or more");
}

}  // namespace map
