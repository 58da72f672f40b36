#include "game/core/auto_culling_manager_data.h"

#include "engine/data/archive.h"
#include "game/core/worker_settings.h"

ENGINE_ASSET(core::AutoCullingManagerData);

namespace core {

void AutoCullingManagerData::Fields(engine::Archive& a) {
  a("cullingWorker", cullingWorker)("layerCullingDistances", layerCullingDistances)(
      "qualityDistancesMultipliers", qualityDistancesMultipliers);
}

}  // namespace core
