/*
 * Makes the NPC optimization settings an asset and binds its five fields to archive keys of the
 * same names.
 */
#include "game/core/npc_optimization_manager_data.h"

#include "engine/data/archive.h"
#include "game/core/worker_settings.h"

ENGINE_ASSET(core::NpcOptimizationManagerData);

namespace core {

void NpcOptimizationManagerData::Fields(engine::Archive& a) {
  // Data stored under a key is lost to the field once the key is renamed.
  a("optimizeWorker", optimizeWorker)("optimizedDistance", optimizedDistance)(
      "vehicleDistanceMultiplier", vehicleDistanceMultiplier)("behindPuppetDistance", behindPuppetDistance)(
      "minFacingValue", minFacingValue);
}

}  // namespace core
