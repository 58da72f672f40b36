#include "game/wanted/wanted_settings.h"

#include "engine/base/rng.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/time/worker_settings.h"
#include "game/vehicles/features/driving/driver_settings.h"

ENGINE_ASSET(wanted::WantedSettings);
ENGINE_ASSET(wanted::WantedManagerData);

namespace wanted {

void WantedResource::Fields(engine::Archive& a) {
  a("units", units)("secondaryUnits", secondaryUnits)("count", count);
}
void WantedRule::Fields(engine::Archive& a) {
  a("expireTime", expireTime, engine::AtLeast(0))("score", score)("totalScore", totalScore)(
      "vanishDistance", vanishDistance)("vanishTime", vanishTime)("pursuitRadius", pursuitRadius)(
      "arrestDistance", arrestDistance)("arrestTime", arrestTime)("dynamicRespawnTime", dynamicRespawnTime)(
      "vanishMinReward", vanishMinReward, engine::AtLeast(0))(
      "vanishMaxReward", vanishMaxReward, engine::AtLeast(0))("npcList", npcList)("vehiclesList",
                                                                                  vehiclesList);
}
void PoliceBoatSettings::Fields(engine::Archive& a) {
  a("unit", unit)("driverSettings", driverSettings)("landDespawnDelay", landDespawnDelay)(
      "playerWaterDistance", playerWaterDistance)("sampleDistance", sampleDistance)(
      "shoreExitDistance", shoreExitDistance)("waterResource", waterResource)("viewAngle", viewAngle)(
      "pursuitRadiusMultiplier", pursuitRadiusMultiplier);
}
void PoliceCarChaseSettings::Fields(engine::Archive& a) {
  a("level", level)("minSpeed", minSpeed)("duration", duration)("reachMultiplier", reachMultiplier);
}
void UnitScore::Fields(engine::Archive& a) { a("type", type)("score", score); }
void WantedSettings::Fields(engine::Archive& a) {
  a("backgroundWorker", backgroundWorker)("ridersLifeCycleWorker", ridersLifeCycleWorker)(
      "wantedLifeCycleWorker", wantedLifeCycleWorker)("characters", characters)("vehicles", vehicles)(
      "wantedChance", wantedChance)("wantedForceKillsCount", wantedForceKillsCount)(
      "levelUpdateDelay", levelUpdateDelay)("resourcesUpdateRate", resourcesUpdateRate)(
      "unitsUpdateRate", unitsUpdateRate)("updateDistancesRate", updateDistancesRate)(
      "minSpawnDistance", minSpawnDistance)("maxSpawnDistance", maxSpawnDistance)(
      "frontSpawnOffset", frontSpawnOffset)("minVehicleSpawnDistance", minVehicleSpawnDistance)(
      "maxVehicleSpawnDistance", maxVehicleSpawnDistance)("frontVehicleSpawnOffset", frontVehicleSpawnOffset)(
      "driverSettings", driverSettings)("wanderDriverSettings", wanderDriverSettings)(
      "surroundDriverSettings", surroundDriverSettings)("tankDriverSettings", tankDriverSettings)(
      "helicopterDriverSettings", helicopterDriverSettings)("minStartingRunSpeed", minStartingRunSpeed)(
      "maxStartingRunSpeed", maxStartingRunSpeed)("minStandardRunSpeed", minStandardRunSpeed)(
      "maxStandardRunSpeed", maxStandardRunSpeed)("minDecreasingRunSpeedDistance",
                                                  minDecreasingRunSpeedDistance)(
      "maxDecreasingRunSpeedDistance", maxDecreasingRunSpeedDistance)("maxSpawnRetries", maxSpawnRetries)(
      "defaultFov", defaultFov)("driverFov", driverFov)(
      "maxHumanSpawnDistanceError", maxHumanSpawnDistanceError)("maxVehicleSpawnDistanceError",
                                                                maxVehicleSpawnDistanceError)(
      "vanishStartDelayTime", vanishStartDelayTime)("arrestStartDelayTime", arrestStartDelayTime)(
      "frontDeadDistanceClear", frontDeadDistanceClear)("backDeadDistanceClear", backDeadDistanceClear)(
      "frontTakenDistanceClear", frontTakenDistanceClear)("backTakenDistanceClear", backTakenDistanceClear)(
      "minDeadDuration", minDeadDuration)("reserveRestoreDistance", reserveRestoreDistance)(
      "frontDirtyDistance", frontDirtyDistance)("backDirtyDistance", backDirtyDistance)(
      "minDirtyDuration", minDirtyDuration)("vehicleHalfRoadWidth", vehicleHalfRoadWidth)(
      "vehicleMaxWaypointDeviation", vehicleMaxWaypointDeviation)("vehicleWaypointDeviationChance",
                                                                  vehicleWaypointDeviationChance)(
      "vehicleRepathRate", vehicleRepathRate)("vehicleTargetPositionDeviation",
                                              vehicleTargetPositionDeviation)(
      "vehicleTargetPositionDeviationChance", vehicleTargetPositionDeviationChance)(
      "vehicleLifeTimeBeforeChasing", vehicleLifeTimeBeforeChasing)("vehicleMinDistanceBeforeChasing",
                                                                    vehicleMinDistanceBeforeChasing)(
      "vehicleMinPredictionTime", vehicleMinPredictionTime)("vehicleMaxPredictionTime",
                                                            vehicleMaxPredictionTime)(
      "minDynamicRespawnDistance", minDynamicRespawnDistance)("maxHeightDistance", maxHeightDistance)(
      "vehicleLeftChance", vehicleLeftChance)("vehicleLeftPlayerWalkDuration", vehicleLeftPlayerWalkDuration)(
      "vehicleLeftMaxPlayerDistance", vehicleLeftMaxPlayerDistance)(
      "vehicleLeftLifeTime", vehicleLeftLifeTime)("vehicleLeftFeatureChance", vehicleLeftFeatureChance)(
      "vehicleMinWanderDistance", vehicleMinWanderDistance)("vehicleMaxWanderDistance",
                                                            vehicleMaxWanderDistance)(
      "vehicleMinWanderErrorPercent", vehicleMinWanderErrorPercent)("vehicleWanderRoadDistance",
                                                                    vehicleWanderRoadDistance)(
      "vehicleMaxSamplePathError", vehicleMaxSamplePathError)("rules", rules)("scores", scores)(
      "boats", boats)("carChase", carChase);
}
void WantedManagerData::Fields(engine::Archive& a) { a("settings", settings); }

namespace {

core::UnitSettings* Any(const std::vector<core::UnitSettings*>& units) {
  return units.empty() ? nullptr : units[size_t(engine::TheRandom().Range(0, int(units.size())))];
}
WantedRule MakeDefaultRule() {
  WantedRule rule;
  rule.vanishDistance = 30;
  rule.vanishTime = 10;
  rule.expireTime = 5;
  rule.score = 1;
  rule.arrestDistance = 5;
  rule.arrestTime = 10;
  return rule;
}

}  // namespace

const WantedRule WantedSettings::DefaultRule = MakeDefaultRule();

core::UnitSettings* WantedResource::GetUnit() const { return Any(units); }
core::UnitSettings* WantedResource::GetSecondaryUnit() const { return Any(secondaryUnits); }

const WantedRule& WantedSettings::GetRule(int level) const {
  return level >= 0 && level < int(rules.size()) ? rules[size_t(level)] : DefaultRule;
}
int WantedSettings::GetScore(core::UnitType type) const {
  for (const UnitScore& entry : scores) {
    if (entry.type == type) return entry.score;
  }
  return DefaultScore;
}

core::UnitSettings* WantedSettings::FindUnit(const std::string& key, bool isVehicle) const {
  if (isVehicle && vehicles) {
    for (core::UnitSettings* unit : vehicles->list) {
      if (unit && unit->Key() == key) return unit;
    }
  } else if (!isVehicle && characters) {
    for (const core::CharacterInfo& character : characters->list) {
      if (character.npc && character.npc->Key() == key) return character.npc;
    }
  }
  return nullptr;
}

void WantedSettings::Check(const std::function<void(std::string)>& report) const {
  auto checkListed = [&](const std::vector<core::UnitSettings*>& units, bool isVehicle) {
    if (units.empty()) report("rules: a resource lacks its units or their drivers");
    for (const core::UnitSettings* unit : units) {
      if (!unit || FindUnit(unit->Key(), isVehicle)) continue;
      report("rules: " + unit->Key() + " is not in the catalogue " + (isVehicle ? "vehicles" : "characters"));
    }
  };
  if (rules.size() < 2) report("rules: one is needed for no stars, and one for each star");
  for (const WantedRule& rule : rules) {
    for (const WantedResource& resource : rule.npcList) checkListed(resource.units, false);
    for (const WantedResource& resource : rule.vehiclesList) {
      checkListed(resource.units, true);
      checkListed(resource.secondaryUnits, false);
    }
  }
}

}  // namespace wanted
