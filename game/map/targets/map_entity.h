#pragma once
// How a person or a car shows on the map once a feature marks it.

#include "game/map/targets/radar_target.h"

namespace map {

class MapEntityPulsar : public engine::Component {
 public:
  explicit MapEntityPulsar(RadarTargetBehaviour* entity) : _entity(entity) {}
  void StartPulse() {
    if (_entity) _entity->SetAnimationPlaying(true);
  }
  void StopPulse() {
    if (_entity) _entity->SetAnimationPlaying(false);
  }

 private:
  engine::Ref<RadarTargetBehaviour> _entity;
};

class MapEntityVisibility : public engine::Component {
 public:
  explicit MapEntityVisibility(RadarTargetBehaviour* entity) : _entity(entity) {}
  void Show() {
    if (_entity) _entity->SetVisible(true);
  }
  void Hide() {
    if (_entity) _entity->SetVisible(false);
  }

 private:
  engine::Ref<RadarTargetBehaviour> _entity;
};

// Gives the node that moves an icon, hidden for now, and the two components above.
RadarTargetEntity& AddMapEntity(engine::Node& node, const std::string& iconKey);
// Shows the first icon on the node or below it and lets it pulse, or ends both. Nothing where there is none.
void ShowOnMap(const engine::Node& unit, bool shown);

}  // namespace map
