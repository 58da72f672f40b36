#include "game/minigames/jobs/dumpsters_settings.h"

#include "engine/data/archive.h"

ENGINE_ASSET(minigames::DumpstersData);
ENGINE_ASSET(minigames::DumpstersSettings);

namespace minigames {

void DumpstersData::Fields(engine::Archive& a) {
  a("Enabled", Enabled)("GarbageCostCoins", GarbageCostCoins)("GarbageCostTokens", GarbageCostTokens)(
      "GarbageSpawnCount", GarbageSpawnCount)("GarbageUpdateCooldown", GarbageUpdateCooldown)(
      "GarbageCollectionIntervalInMinutes", GarbageCollectionIntervalInMinutes)("DumpsterCullingDistance",
                                                                                DumpsterCullingDistance)(
      "DumpsterCheckDistanceInterval", DumpsterCheckDistanceInterval)("TutorialEnabled", TutorialEnabled)(
      "TutorialDisablingDistance", TutorialDisablingDistance);
}
void DumpstersRemoteConfig::Fields(engine::Archive& a) {
  a("enabled", enabled)("garbageCostCoins", garbageCostCoins)("garbageCostTokens", garbageCostTokens)(
      "garbageSpawnCount", garbageSpawnCount)("garbageUpdateCooldown", garbageUpdateCooldown)(
      "garbageCollectionIntervalInMinutes", garbageCollectionIntervalInMinutes)("dumpsterCullingDistance",
                                                                                dumpsterCullingDistance)(
      "dumpsterCheckDistanceInterval", dumpsterCheckDistanceInterval)("tutorialEnabled", tutorialEnabled)(
      "tutorialDisablingDistance", tutorialDisablingDistance);
}
void DumpstersSettings::Fields(engine::Archive& a) { a("Data", Data); }

DumpstersRemoteConfig DumpstersRemoteConfig::Create(const DumpstersData& data) {
  return {data.Enabled,
          data.GarbageCostCoins,
          data.GarbageCostTokens,
          data.GarbageSpawnCount,
          data.GarbageUpdateCooldown,
          data.GarbageCollectionIntervalInMinutes,
          data.DumpsterCullingDistance,
          data.DumpsterCheckDistanceInterval,
          data.TutorialEnabled,
          data.TutorialDisablingDistance};
}

}  // namespace minigames
