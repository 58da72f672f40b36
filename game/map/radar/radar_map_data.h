#pragma once
// The square of the world that the map shows, and how near it shows it. A zoom says how many times the shorter side of
// a view the whole map is.

#include "engine/content/asset.h"
#include "engine/math/vec.h"

namespace map {

class RadarMapData : public engine::Asset {
 public:
  engine::Color BackgroundColor{0, 0, 0, 0};
  float MiniMapZoom = 5;
  float FullMapZoom = 5, FullMapZoomMin = 3, FullMapZoomMax = 8;
  float MiniMapLineThickness = 2;                      // units
  float MinLineThickness = 12, MaxLineThickness = 18;  // units, at the largest and at the smallest zoom
  engine::Vec2 WorldMin, WorldMax;                     // metres east and north
  int GridSize = 0;                                    // tiles along each side
  int TilePixels = 512;

  // (0, 0) is the south-west corner, (1, 1) the north-east one.
  engine::Vec2 ToMap(engine::Vec3 world) const;
  engine::Vec3 ToWorld(engine::Vec2 coordinate) const;  // at height 0

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace map
