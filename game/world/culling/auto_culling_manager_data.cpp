#include "game/world/culling/auto_culling_manager_data.h"

#include "engine/data/archive.h"
#include "game/core/time/worker_settings.h"

ENGINE_ASSET(world::AutoCullingManagerData);

namespace world {

void AutoCullingManagerData::Fields(engine::Archive& a) {
  a("cullingWorker", cullingWorker)("layerCullingDistances", layerCullingDistances)(
      "qualityDistancesMultipliers", qualityDistancesMultipliers);
}

}  // namespace world
