#include "game/wanted/zones/zones_settings.h"

#include "engine/data/archive.h"
#include "game/core/time/worker_settings.h"

ENGINE_ASSET(wanted::ZonesSettings);

namespace wanted {

void ZonesSettings::Fields(engine::Archive& a) {
  a("ShootingSettings", ShootingSettings)("ShootingObstaclesLayers", ShootingObstaclesLayers)("ItemLock",
                                                                                              ItemLock);
}

}  // namespace wanted
