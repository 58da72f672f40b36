/*
 * Ties the boat traffic asset to its stored form by listing each field with its key. The keys are
 * what the data files use, so renaming one loses the stored value, while the C++ member may be
 * renamed freely.
 */
#include "game/npc/traffic/boats_manager_data.h"

#include "engine/data/archive.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/spawning/spawn_settings.h"
#include "game/vehicles/features/driving/driver_settings.h"

ENGINE_ASSET(npc::BoatsManagerData);

namespace npc {

// Weights are shares in a draw, so a negative one is ruled out on loading.
void BoatTrafficUnit::Fields(engine::Archive& a) { a("unit", unit)("weight", weight, engine::AtLeast(0)); }
void BoatTrafficSettings::Fields(engine::Archive& a) {
  a("spawn", spawn)("totalSpawnLimit", totalSpawnLimit)("spawnInterval", spawnInterval)(
      "shoreDistance", shoreDistance)("minSpawnDistance", minSpawnDistance)(
      "maxSpawnDistance", maxSpawnDistance)("minTravelDistance", minTravelDistance)(
      "maxTravelDistance", maxTravelDistance)("sampleDistance", sampleDistance)(
      "minDistanceBetweenSpawns", minDistanceBetweenSpawns)("spawnHeight", spawnHeight);
}
void BoatsManagerData::Fields(engine::Archive& a) {
  a("boats", boats)("characters", characters)("driverSettings", driverSettings)(
      "releaseSettings", releaseSettings)("traffic", traffic);
}

}  // namespace npc
