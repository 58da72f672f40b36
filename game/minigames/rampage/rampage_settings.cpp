#include "game/minigames/rampage/rampage_settings.h"

#include <algorithm>

#include "engine/data/archive.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/map/targets/radar_place_data.h"
#include "game/shop/catalogue/shop_data.h"
#include "game/shop/gifts/gift_day_item.h"

ENGINE_ASSET(minigames::RampageData);
ENGINE_ASSET(minigames::RampageSkinsCatalog);
ENGINE_ASSET(minigames::RampageBossMapperData);
ENGINE_ASSET(minigames::RampageRewardsScreenSettings);
ENGINE_ASSET(minigames::RampageWeaponsScreenSettings);
ENGINE_ASSET(minigames::RampageSettings);

namespace minigames {

void RampageFirstLevelData::Fields(engine::Archive& a) {
  a("gangsterHealth", gangsterHealth)("bossHealth", bossHealth)("damageMultiplier", damageMultiplier);
}
void RampageUnit::Fields(engine::Archive& a) {
  a("unit", unit)("totalCount", totalCount, engine::AtLeast(0))("startCount", startCount, engine::AtLeast(0))(
      "healths", healths);
}
void RampageBoss::Fields(engine::Archive& a) { a("unit", unit)("trigger", trigger)("healths", healths); }
void RampageReward::Fields(engine::Archive& a) { a("skin", skin)("money", money); }
void RampageLevel::Fields(engine::Archive& a) { a("units", units)("boss", boss)("reward", reward); }
void RampageData::Fields(engine::Archive& a) {
  a("Levels", Levels)("FirstLevel", FirstLevel)("Multiplier", Multiplier)("Enabled", Enabled)(
      "UnitsCountPerTime", UnitsCountPerTime)("GiftSkinWear", GiftSkinWear);
  constexpr int kDay = 86400;  // s
  a("LevelStartIntervalSeconds", LevelStartIntervalSeconds, engine::Between(0, kDay));
}

// One wrong name switches the whole mode off, so it is told here.
void RampageData::Check(const std::function<void(std::string)>& report) const {
  if (Enabled && Levels.empty()) report("Levels: there is none.");
  for (size_t i = 0; i < Levels.size(); ++i) {
    const RampageLevel& level = Levels[i];
    auto wrong = [&](const std::string& what) { report("Levels[" + std::to_string(i) + "]: " + what); };
    int gang = 0;
    for (const RampageUnit& unit : level.units) {
      if (!unit.unit || unit.totalCount < 1 || unit.healths < 1)
        wrong("a unit lacks its kind, number or health.");
      gang += unit.totalCount * unit.healths;
    }
    if (!level.boss.unit || level.boss.healths < 1) wrong("the boss lacks his unit or his health.");
    if (!level.reward.skin || !level.reward.money) wrong("a reward is missing.");
    if (gang * 100 < level.boss.trigger * (gang + level.boss.healths))
      wrong("the boss would never come: all gangsters together have less health than his trigger asks for.");
  }
}

void RampageRemoteUnit::Fields(engine::Archive& a) {
  a("unit", unit)("totalCount", totalCount, engine::AtLeast(0))("startCount", startCount, engine::AtLeast(0))(
      "healths", healths);
}
void RampageRemoteBoss::Fields(engine::Archive& a) {
  a("unit", unit)("trigger", trigger)("healths", healths);
}
void RampageRemoteReward::Fields(engine::Archive& a) { a("skin", skin)("money", money, engine::AtLeast(0)); }
void RampageRemoteLevel::Fields(engine::Archive& a) { a("units", units)("boss", boss)("reward", reward); }
void RampageRemoteConfig::Fields(engine::Archive& a) {
  a("levels", levels)("firstLevel", firstLevel)("multiplier", multiplier)("enabled", enabled)(
      "unitsCountPerTime", unitsCountPerTime)("giftSkinWear", giftSkinWear)("levelStartIntervalSeconds",
                                                                            levelStartIntervalSeconds);
}

shop::GiftPickupItem* RampageSkinsCatalog::GetByName(const std::string& name) const {
  auto found = std::ranges::find(Skins, name, [](const auto* pickup) { return pickup->Key(); });
  return found == Skins.end() ? nullptr : *found;
}
bool RampageSkinsCatalog::Contains(const shop::GiftDayItem* gift) const {
  return std::ranges::any_of(Skins, [gift](const auto* pickup) { return pickup->gift == gift; });
}
void RampageSkinsCatalog::Fields(engine::Archive& a) { a("Skins", Skins); }

void RampageBossItem::Fields(engine::Archive& a) { a("boss", boss)("icon", icon)("wordID", wordID); }
const RampageBossItem* RampageBossMapperData::Find(const core::UnitSettings* boss) const {
  auto found = std::ranges::find(BossMap, boss, &RampageBossItem::boss);
  return found == BossMap.end() ? nullptr : &*found;
}
void RampageBossMapperData::Fields(engine::Archive& a) { a("BossMap", BossMap); }

void RampageRewardsScreenSettings::Fields(engine::Archive& a) {
  a("BossMapperData", BossMapperData)("ScreenOpeningDelay", ScreenOpeningDelay)("AnimationStartDelay",
                                                                                AnimationStartDelay);
  a("SliderAnimationDuration", SliderAnimationDuration)("RewardAnimationDuration", RewardAnimationDuration);
  a("ContinueId", ContinueId)("CloseId", CloseId);
}
void RampageWeaponsScreenSettings::Fields(engine::Archive& a) { a("SoftProductsData", SoftProductsData); }

void RampageSettings::Fields(engine::Archive& a) {
  a("Data", Data)("GangstersCatalog", GangstersCatalog)("BossCatalog", BossCatalog)("AuraPrefab", AuraPrefab)(
      "SpawnRadiusAroundAura", SpawnRadiusAroundAura)("SpawnRadiusAroundPlayer", SpawnRadiusAroundPlayer)(
      "LootBoxPrefab", LootBoxPrefab)("DistanceExitBattle", DistanceExitBattle)(
      "DistanceCheckIntervalExitBattle", DistanceCheckIntervalExitBattle)("WanderRadius", WanderRadius)(
      "HasDontAttackBehind", HasDontAttackBehind)("EnemyIconTemplate", EnemyIconTemplate)(
      "DistanceCheckIntervalEnableObjects", DistanceCheckIntervalEnableObjects)("DistancePlayerEnableObjects",
                                                                                DistancePlayerEnableObjects);
  a("SkinsCatalog", SkinsCatalog)("RewardsScreenSettings", RewardsScreenSettings)("WeaponsScreenSettings",
                                                                                  WeaponsScreenSettings);
  a("GangsterRadarIcon", GangsterRadarIcon)("BossRadarIcon", BossRadarIcon);
}

void RampageSettings::Check(const std::function<void(std::string)>& report) const {
  if (!Data || !GangstersCatalog || !BossCatalog || !SkinsCatalog)
    return report("a catalogue or the data is missing.");
  for (const RampageRemoteLevel& level : RampageRemoteConfig::Create(*Data).levels) {
    for (const RampageRemoteUnit& unit : level.units) {
      if (!GangstersCatalog->GetByName(unit.unit)) report(unit.unit + " is not in the gangsters' catalogue.");
    }
    if (!BossCatalog->GetByName(level.boss.unit))
      report(level.boss.unit + " is not in the bosses' catalogue.");
    if (!SkinsCatalog->GetByName(level.reward.skin))
      report(level.reward.skin + " is not in the skins' catalogue.");
  }
}

RampageRemoteLevel RampageRemoteLevel::Create(const RampageLevel& level) {
  auto nameOf = [](const engine::Asset* asset) { return asset ? asset->Key() : std::string(); };
  RampageRemoteLevel made;
  for (const RampageUnit& unit : level.units)
    made.units.push_back({nameOf(unit.unit), unit.totalCount, unit.startCount, unit.healths});
  made.boss = {nameOf(level.boss.unit), level.boss.trigger, level.boss.healths};
  const shop::GiftPickupItem* money = level.reward.money;
  made.reward = {nameOf(level.reward.skin), money && money->gift ? int(money->gift->GetMoneyValue()) : 0};
  return made;
}

RampageRemoteConfig RampageRemoteConfig::Create(const RampageData& data) {
  RampageRemoteConfig config;
  for (const RampageLevel& level : data.Levels) config.levels.push_back(RampageRemoteLevel::Create(level));
  config.firstLevel = data.FirstLevel;
  config.multiplier = data.Multiplier;
  config.enabled = data.Enabled;
  config.unitsCountPerTime = data.UnitsCountPerTime;
  config.giftSkinWear = data.GiftSkinWear;
  config.levelStartIntervalSeconds = data.LevelStartIntervalSeconds;
  return config;
}

}  // namespace minigames
