/*
 * Names the settings for vehicles that the player calls, so that an archive can go through them
 * under fixed keys; the boat's four numbers sit together under one key and have a Fields of their
 * own.
 */
#include "game/vehicles/features/garage/manual_spawner_manager_data.h"

#include "engine/data/archive.h"
#include "game/core/time/worker_settings.h"
#include "game/npc/spawning/spawn_settings.h"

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
