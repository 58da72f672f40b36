/*
 * Ties the spawning assets to their stored form. Each Fields method hands the archive pairs of a
 * key and a member, and the calls chain because each gives back something that takes the next
 * pair. A new setting needs its member in the header and its pair here.
 */
#include "game/npc/spawning/spawn_settings.h"

#include "engine/data/archive.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/time/worker_settings.h"

// These stand outside the namespace, so the class names are written in full.
ENGINE_ASSET(npc::UnitReleaseSettings);
ENGINE_ASSET(npc::PedestriansSettings);
ENGINE_ASSET(npc::RidersSettings);
ENGINE_ASSET(npc::SpawnGroupSettings);
ENGINE_ASSET(npc::StaticSpawnerSettings);

namespace npc {

// Releaser reads these four, and its time limits are strict: with a minLifeTime of 10, a role aged
// exactly 10 seconds stays.
void UnitReleaseSettings::Fields(engine::Archive& a) {
  a("minLifeTime", minLifeTime)("frontOutOfViewDistance", frontOutOfViewDistance)(
      "backOutOfViewDistance", backOutOfViewDistance)("minOutOfViewTime", minOutOfViewTime);
}
// The two leading entries are pointers to other assets and start out null; a Releaser that is
// given null settings lets nobody go. The key of a field is the quoted string, so
// maxEachNpcSpanDelay is the one to use in data, though code reads the value through
// MaxEachNpcSpawnDelay().
void PedestriansSettings::Fields(engine::Archive& a) {
  a("spawnWorker", spawnWorker)("releaseSettings", releaseSettings)("releaseDelay", releaseDelay)(
      "navigateCustomerDelay", navigateCustomerDelay)("minSpawnDelay", minSpawnDelay)(
      "maxSpawnDelay", maxSpawnDelay)("minEachNpcSpawnDelay", minEachNpcSpawnDelay)(
      "maxEachNpcSpanDelay", maxEachNpcSpanDelay)("playerMaxHoldingTime", playerMaxHoldingTime)(
      "minSpawnDistance", minSpawnDistance)("maxSpawnDistance", maxSpawnDistance)(
      "frontSpawnOffset", frontSpawnOffset)("minTravelDistance", minTravelDistance)(
      "maxTravelDistance", maxTravelDistance)("playerDistanceDelta", playerDistanceDelta)(
      "totalSpawnLimit", totalSpawnLimit)("minSpawnCount", minSpawnCount)("maxSpawnCount", maxSpawnCount)(
      "minWalkSpeed", minWalkSpeed)("maxWalkSpeed", maxWalkSpeed)("minRunSpeed", minRunSpeed)(
      "maxRunSpeed", maxRunSpeed)("spawnAngle", spawnAngle)(
      "minDistanceBetweenSpawns", minDistanceBetweenSpawns)("minDistanceFromStartPositionToPath",
                                                            minDistanceFromStartPositionToPath)(
      "maxWaypointDeviation", maxWaypointDeviation)("spawnInFrontChance", spawnInFrontChance)(
      "defaultPlayerSpeed", defaultPlayerSpeed)("pathAheadTime", pathAheadTime);
}
// Many keys are the same as for pedestrians, but the values are separate and start far apart:
// minSpawnDelay is 5 seconds there and 0.1 here. The accessors FOV() and WaypointDeviation() read
// fovAngle and maxWaypointDeviation, which are the keys.
void RidersSettings::Fields(engine::Archive& a) {
  a("spawnWorker", spawnWorker)("releaseSettings", releaseSettings)("minSpawnDelay", minSpawnDelay)(
      "maxSpawnDelay", maxSpawnDelay)("releaseDelay", releaseDelay)(
      "playerMaxHoldingTime", playerMaxHoldingTime)("totalCount", totalCount)("minSpawnCount", minSpawnCount)(
      "maxSpawnCount", maxSpawnCount)("minDistanceBetweenSpawns", minDistanceBetweenSpawns)(
      "minSpawnForwardDistance", minSpawnForwardDistance)("maxSpawnForwardDistance", maxSpawnForwardDistance)(
      "minSpawnDistance", minSpawnDistance)("maxSpawnDistance", maxSpawnDistance)(
      "maxSpawnDistanceDeviation", maxSpawnDistanceDeviation)("minTravelDistance", minTravelDistance)(
      "maxTravelDistance", maxTravelDistance)("playerDistanceDelta", playerDistanceDelta)(
      "minWanderDistance", minWanderDistance)("maxWanderDistance", maxWanderDistance)("fovAngle", fovAngle)(
      "simpleRoadHalfWidth", simpleRoadHalfWidth)("maxWaypointDeviation", maxWaypointDeviation)(
      "waypointDeviationChance", waypointDeviationChance)("maxEmptyCars", maxEmptyCars)("maxEmptyCarsWeak",
                                                                                        maxEmptyCarsWeak);
}
void SpawnGroupSettings::Fields(engine::Archive& a) {
  // Only maxCount and spawnChance carry a limit: at least 0 for the count, and 0 to 1 for the
  // chance, so a chance of 30 percent is written 0.3.
  a("maxCount", maxCount, engine::AtLeast(0))("randomize", randomize)("spawnNextUnused", spawnNextUnused)(
      "skipExists", skipExists)("variants", variants)("spawnChance", spawnChance, engine::Between(0, 1))(
      "useDayPeriod", useDayPeriod)("dayPeriod", dayPeriod);
}
void StaticSpawnerSettings::Fields(engine::Archive& a) {
  a("observeWorker", observeWorker)("minDistance", minDistance)("maxDistance", maxDistance)(
      "cooldown", cooldown)("predictionTime", predictionTime)("minLifeTime", minLifeTime)(
      "deactivationDistance", deactivationDistance)("minCooldownDistance", minCooldownDistance);
  // Goes to the same archive as the chain above, as one more field.
  a("crowdedFrom", crowdedFrom);
}

}  // namespace npc
