#include "game/minigames/races/ui/races_ui_config.h"

#include "engine/data/archive.h"
#include "game/map/radar/radar_map_data.h"
#include "game/map/targets/radar_place_data.h"

ENGINE_ASSET(minigames::RacesUIConfig);

namespace minigames {

float RaceMiniMapZoomSettings::GetMultiplier(float speed) const {
  return engine::Lerp(1, std::max(MaxZoomOutMultiplier, 1.0f),
                      std::fabs(speed) / std::max(SpeedForMaxZoom, 1.0f));
}

void RaceMiniMapZoomSettings::Fields(engine::Archive& a) {
  a("MaxZoomOutMultiplier", MaxZoomOutMultiplier)("SpeedForMaxZoom", SpeedForMaxZoom);
  a("ZoomOutSmoothTime", ZoomOutSmoothTime)("ZoomInSmoothTime", ZoomInSmoothTime);
}

void RacesUIConfig::Fields(engine::Archive& a) {
  a("MapData", MapData)("RouteCheckpointIcon", RouteCheckpointIcon)("RouteFinishIcon", RouteFinishIcon);
  a("PlayerRadarSprite", PlayerRadarSprite)("TurnAngleThreshold", TurnAngleThreshold);
  a("StartTitleDuration", StartTitleDuration)("RouteWarningColor", RouteWarningColor);
  a("MiniMapSizeMultiplier", MiniMapSizeMultiplier)("MiniMapZoom", MiniMapZoom);
}

void RacesUIConfig::Check(const std::function<void(std::string)>& report) const {
  if (!MapData || !RouteCheckpointIcon || !RouteFinishIcon)
    report("MapData, RouteCheckpointIcon and RouteFinishIcon are needed");
}

}  // namespace minigames
