/*
 * Ties these settings to their names in content; a name changed here no longer finds the value in
 * files that use the old one.
 */
#include "game/world/culling/npc_optimization_manager_data.h"

#include "engine/data/archive.h"
#include "game/core/time/worker_settings.h"

ENGINE_ASSET(world::NpcOptimizationManagerData);

namespace world {

void NpcOptimizationManagerData::Fields(engine::Archive& a) {
  a("optimizeWorker", optimizeWorker)("optimizedDistance", optimizedDistance)(
      "vehicleDistanceMultiplier", vehicleDistanceMultiplier)("behindPuppetDistance", behindPuppetDistance)(
      "minFacingValue", minFacingValue);
}

}  // namespace world
