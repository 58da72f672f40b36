/*
 * Registers the spawner's data as an asset and ties its fields to their names in the archive.
 * BoatSpawnSettings has a Fields of its own, so that it can be stored as a group inside other
 * data.
 */
#include "game/vehicles/manual_spawner_manager_data.h"

#include "engine/data/archive.h"
#include "game/core/spawn_settings.h"
#include "game/core/worker_settings.h"

ENGINE_ASSET(vehicles::ManualSpawnerManagerData);

namespace vehicles {

void BoatSpawnSettings::Fields(engine::Archive& a) {
  a("searchRadius", searchRadius)("height", height)("searchStep", searchStep)("clearance", clearance);
}
void ManualSpawnerManagerData::Fields(engine::Archive& a) {
  a("releaseWorker", releaseWorker)("releaseSettings", releaseSettings)("spawnRadius", spawnRadius)(
      "spawnRadiusError", spawnRadiusError)("spawnHeight", spawnHeight)("boatSpawn", boatSpawn)(
      "messageErrorSpawnImpossible", messageErrorSpawnImpossible);
}

}  // namespace vehicles
