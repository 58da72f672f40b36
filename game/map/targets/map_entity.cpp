/*
 * Gives a node a map icon with its two switches, and later turns both on or off together.
 */
#include "game/map/targets/map_entity.h"

#include "engine/scene/node.h"
#include "game/map/targets/radar_place_data.h"

namespace map {

RadarTargetEntity& AddMapEntity(engine::Node& node, const std::string& iconKey) {
  auto& entity = node.AddComponent<RadarTargetEntity>();
  entity.SetVisible(false);
  entity.Configure(&RadarPlaceIconData::Get(iconKey), false);
  node.AddComponent<MapEntityPulsar>(&entity);
  node.AddComponent<MapEntityVisibility>(&entity);
  return entity;
}

void ShowOnMap(const engine::Node& unit, bool shown) {
  // Each switch is looked up by itself, so a unit that has just one of them still obeys.
  if (auto* visibility = unit.GetFirstBelow<MapEntityVisibility>(true))
    shown ? visibility->Show() : visibility->Hide();
  if (auto* pulsar = unit.GetFirstBelow<MapEntityPulsar>(true))
    shown ? pulsar->StartPulse() : pulsar->StopPulse();
}

}  // namespace map
