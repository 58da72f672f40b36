#include "game/map/targets/radar_target_registry.h"

#include <algorithm>

namespace map {

void RadarTargetRegistry::Register(IRadarTarget* target) {
  if (!target || std::ranges::find(_targets, target) != _targets.end()) return;
  _targets.push_back(target);
  Changed();
}

void RadarTargetRegistry::Unregister(IRadarTarget* target) {
  if (std::erase(_targets, target) > 0) Changed();
}

}  // namespace map
