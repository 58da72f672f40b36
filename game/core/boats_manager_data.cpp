#include "game/core/boats_manager_data.h"

#include "engine/data/archive.h"
#include "game/core/catalogues.h"
#include "game/core/driver_settings.h"
#include "game/core/spawn_settings.h"
#include "game/core/unit_settings.h"

ENGINE_ASSET(core::BoatsManagerData);

namespace core {

void BoatTrafficUnit::Fields(engine::Archive& a) { a("unit", unit)("weight", weight); }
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

}  // namespace core
