#include "game/minigames/rampage/rampage_settings.h"

#include "engine/data/archive.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/catalogues/unit_settings.h"

ENGINE_ASSET(minigames::RampageData);
ENGINE_ASSET(minigames::RampageSettings);

namespace minigames {

void RampageFirstLevelData::Fields(engine::Archive& a) {
  a("gangsterHealth", gangsterHealth)("bossHealth", bossHealth)("damageMultiplier", damageMultiplier);
}
void RampageUnit::Fields(engine::Archive& a) {
  a("unit", unit)("totalCount", totalCount)("startCount", startCount)("healths", healths);
}
void RampageBoss::Fields(engine::Archive& a) { a("unit", unit)("trigger", trigger)("healths", healths); }
void RampageLevel::Fields(engine::Archive& a) { a("units", units)("boss", boss); }
void RampageData::Fields(engine::Archive& a) {
  a("Levels", Levels)("FirstLevel", FirstLevel)("Multiplier", Multiplier)("Enabled", Enabled)(
      "UnitsCountPerTime", UnitsCountPerTime)("GiftSkinWear", GiftSkinWear)("LevelStartIntervalSeconds",
                                                                            LevelStartIntervalSeconds);
}
void RampageRemoteUnit::Fields(engine::Archive& a) {
  a("name", name)("totalCount", totalCount)("startCount", startCount)("healths", healths);
}
void RampageRemoteBoss::Fields(engine::Archive& a) {
  a("name", name)("trigger", trigger)("healths", healths);
}
void RampageRemoteLevel::Fields(engine::Archive& a) { a("units", units)("boss", boss); }
void RampageRemoteConfig::Fields(engine::Archive& a) {
  a("levels", levels)("firstLevel", firstLevel)("multiplier", multiplier)("enabled", enabled)(
      "unitsCountPerTime", unitsCountPerTime)("giftSkinWear", giftSkinWear)("levelStartIntervalSeconds",
                                                                            levelStartIntervalSeconds);
}
void RampageSettings::Fields(engine::Archive& a) {
  a("Data", Data)("GangstersCatalog", GangstersCatalog)("BossCatalog", BossCatalog)("AuraPrefab", AuraPrefab)(
      "SpawnRadiusAroundAura", SpawnRadiusAroundAura)("SpawnRadiusAroundPlayer", SpawnRadiusAroundPlayer)(
      "LootBoxPrefab", LootBoxPrefab)("DistanceExitBattle", DistanceExitBattle)(
      "DistanceCheckIntervalExitBattle", DistanceCheckIntervalExitBattle)("WanderRadius", WanderRadius)(
      "HasDontAttackBehind", HasDontAttackBehind)("EnemyIconTemplate", EnemyIconTemplate)(
      "DistanceCheckIntervalEnableObjects", DistanceCheckIntervalEnableObjects)("DistancePlayerEnableObjects",
                                                                                DistancePlayerEnableObjects);
}

RampageRemoteConfig RampageRemoteConfig::Create(const RampageData& data) {
  auto nameOf = [](const core::UnitSettings* unit) { return unit ? unit->Key() : std::string(); };
  RampageRemoteConfig config;
  for (const RampageLevel& level : data.Levels) {
    RampageRemoteLevel& made = config.levels.emplace_back();
    for (const RampageUnit& unit : level.units) {
      made.units.push_back({nameOf(unit.unit), unit.totalCount, unit.startCount, unit.healths});
    }
    made.boss = {nameOf(level.boss.unit), level.boss.trigger, level.boss.healths};
  }
  config.firstLevel = data.FirstLevel;
  config.multiplier = data.Multiplier;
  config.enabled = data.Enabled;
  config.unitsCountPerTime = data.UnitsCountPerTime;
  config.giftSkinWear = data.GiftSkinWear;
  config.levelStartIntervalSeconds = data.LevelStartIntervalSeconds;
  return config;
}

}  // namespace minigames
