#include "game/minigames/jobs/dumpsters/dumpsters_settings.h"

#include "engine/base/rng.h"
#include "engine/data/archive.h"
#include "engine/engine.h"

ENGINE_ASSET(minigames::DumpstersData);
ENGINE_ASSET(minigames::DumpstersSettings);

namespace minigames {

void DumpstersData::Fields(engine::Archive& a) {
  a("Enabled", Enabled)("GarbageCostCoins", GarbageCostCoins, engine::AtLeast(0))(
      "GarbageCostTokens", GarbageCostTokens, engine::AtLeast(0))("GarbageSpawnCount", GarbageSpawnCount)(
      "GarbageUpdateCooldown", GarbageUpdateCooldown)(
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

void TemplateCatalog::Fields(engine::Archive& a) { a("Templates", Templates); }

const core::TemplateReference& TemplateCatalog::Draw() const {
  return Templates.at(size_t(engine::TheRandom().Range(0, int(Templates.size()))));
}

void DumpstersConfig::Fields(engine::Archive& a) {
  a("DumpstersCatalog", DumpstersCatalog)("DumpsterSpawnHeight", DumpsterSpawnHeight);
  a("DumpsterShakeDuration", DumpsterShakeDuration)("DumpsterShakeMagnitude", DumpsterShakeMagnitude);
}

void GarbageConfig::Fields(engine::Archive& a) {
  a("Catalog", Catalog)("SpawnHeight", SpawnHeight);
  a("MinSpawnRadius", MinSpawnRadius)("MaxSpawnRadius", MaxSpawnRadius);
  a("MaxSpawnErrorDistance", MaxSpawnErrorDistance)("PlayerNearDistance", PlayerNearDistance);
}

void DumpstersBonusConfig::Fields(engine::Archive& a) {
  a("MinForwardForce", MinForwardForce)("MaxForwardForce", MaxForwardForce);
  a("CoinsSpawnInterval", CoinsSpawnInterval)("CurrencySpawnInterval", CurrencySpawnInterval);
  a("CostDenominator", CostDenominator, engine::AtLeast(1));
}

void DumpstersSettings::Fields(engine::Archive& a) {
  a("Data", Data)("DumpstersConfig", DumpstersConfig)("GarbageConfig", GarbageConfig);
  a("BonusConfig", BonusConfig)("GarbageLayers", GarbageLayers);
}

void DumpstersSettings::Check(const std::function<void(std::string)>& report) const {
  if (DumpstersConfig.DumpstersCatalog.Templates.empty()) report("DumpstersCatalog has no Templates");
  if (GarbageConfig.Catalog.Templates.empty()) report("GarbageConfig.Catalog has no Templates");
  if (BonusConfig.CostDenominator < 1) report("CostDenominator must be at least 1");
}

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
