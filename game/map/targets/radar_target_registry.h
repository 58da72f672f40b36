#pragma once
// All that wants to be on the map now. Targets leave it as they are switched off, so it ends empty with its scene.

#include <vector>

#include "engine/base/event.h"
#include "game/map/targets/radar_target.h"

namespace map {

class RadarTargetRegistry {
 public:
  static const std::vector<IRadarTarget*>& Items() { return _targets; }  // in the order in which they came
  static void Register(IRadarTarget* target);
  static void Unregister(IRadarTarget* target);

  static inline engine::Ref<IRadarTarget> DefaultSelection;  // chosen when the full map opens
  static inline engine::Event<> Changed;

 private:
  static inline std::vector<IRadarTarget*> _targets;
};

}  // namespace map
