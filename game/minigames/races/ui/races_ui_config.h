#pragma once
// The tuning of the race screens.

#include "engine/content/asset.h"
#include "engine/math/vec.h"

namespace map {
class RadarMapData;
class RadarPlaceIconData;
}  // namespace map

namespace minigames {

struct RaceMiniMapZoomSettings {
  float MaxZoomOutMultiplier = 2;
  float SpeedForMaxZoom = 100;                              // km/h
  float ZoomOutSmoothTime = 0.8f, ZoomInSmoothTime = 1.5f;  // seconds

  float GetMultiplier(float speed) const;
  void Fields(engine::Archive& a);
};

class RacesUIConfig : public engine::Asset {
 public:
  map::RadarMapData* MapData = nullptr;
  map::RadarPlaceIconData *RouteCheckpointIcon = nullptr, *RouteFinishIcon = nullptr;  // on the menu's map
  std::string PlayerRadarSprite;                                                       // empty: his usual one
  float TurnAngleThreshold = 75;  // degrees from which a turn is announced
  float StartTitleDuration = 1;   // seconds
  engine::Color RouteWarningColor{1, 0, 0};
  float MiniMapSizeMultiplier = 1.2f;
  RaceMiniMapZoomSettings MiniMapZoom;

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace minigames
