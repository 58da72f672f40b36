#include "game/minigames/jobs/job_manager_data.h"

#include "engine/data/archive.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/time/worker_settings.h"
#include "game/npc/spawning/spawn_settings.h"

ENGINE_ASSET(minigames::TaxiPassengersSettings);
ENGINE_ASSET(minigames::TaxiPassengersManagerData);
ENGINE_ASSET(minigames::AmbulancePatientsSettings);
ENGINE_ASSET(minigames::AmbulancePatientsManagerData);
ENGINE_ASSET(minigames::HunterSettings);
ENGINE_ASSET(minigames::PrisonersManagerData);
ENGINE_ASSET(minigames::KitchenSettings);
ENGINE_ASSET(minigames::KitchenManagerData);

namespace minigames {

void TaxiPassengersSettings::Fields(engine::Archive& a) {
  a("autoRotationWorker", autoRotationWorker)("brainsWorker", brainsWorker)(
      "autoRotationMaxDistance", autoRotationMaxDistance)("isImmortalPassengers", isImmortalPassengers)(
      "canBringDown", canBringDown)("orderCancelTime", orderCancelTime)("orderGoldReward", orderGoldReward)(
      "orderMinPrice", orderMinPrice)("orderMaxPrice", orderMaxPrice)("orderStartTime", orderStartTime)(
      "orderDifficulties", orderDifficulties)("orderBonuses", orderBonuses)("orderDistances", orderDistances)(
      "followRadius", followRadius)("boardingDistance", boardingDistance)("boardingTime", boardingTime)(
      "stopTime", stopTime)("unBoardingTime", unBoardingTime)("waitingZoneRadius", waitingZoneRadius)(
      "zoneReleaseDelay", zoneReleaseDelay)("stoppingMoveDistance", stoppingMoveDistance)(
      "zoneShrinkDuration", zoneShrinkDuration)("moneyExplosionEffect", moneyExplosionEffect)(
      "moneyExplosionHeightOffset", moneyExplosionHeightOffset)("brokenVehicleHealthPercent",
                                                                brokenVehicleHealthPercent);
}
void TaxiPassengersManagerData::Fields(engine::Archive& a) {
  a("charactersCatalog", charactersCatalog)("spawnSettings", spawnSettings)("settings", settings);
}
void AmbulancePatientsSettings::Fields(engine::Archive& a) {
  a("brainsWorker", brainsWorker)("callTitles", callTitles)("waitingZoneRadius", waitingZoneRadius)(
      "zoneReleaseDelay", zoneReleaseDelay)("stoppingMoveDistance", stoppingMoveDistance)(
      "incomeCallExpireTime", incomeCallExpireTime)("extraRejectTimeDelay", extraRejectTimeDelay)(
      "isImmortalPatients", isImmortalPatients)("orderCancelTime", orderCancelTime)(
      "orderGoldReward", orderGoldReward)("orderMinPrice", orderMinPrice)("orderMaxPrice", orderMaxPrice)(
      "orderStartTime", orderStartTime)("orderDifficulties", orderDifficulties)("orderBonuses", orderBonuses)(
      "orderDistances", orderDistances)("boardingDistance", boardingDistance)("boardingTime", boardingTime)(
      "stopTime", stopTime)("unBoardingTime", unBoardingTime)("zoneShrinkDuration", zoneShrinkDuration)(
      "healingEffect", healingEffect)("healingEffectHeightOffset", healingEffectHeightOffset)(
      "brokenVehicleHealthPercent", brokenVehicleHealthPercent);
}
void AmbulancePatientsManagerData::Fields(engine::Archive& a) {
  a("charactersCatalog", charactersCatalog)("spawnSettings", spawnSettings)("settings", settings);
}
void HunterSettings::Fields(engine::Archive& a) {
  a("huntingWorker", huntingWorker)("callTitles", callTitles)("searchingRadius", searchingRadius)(
      "playerDetectionRadius", playerDetectionRadius)("incomeCallExpireTime", incomeCallExpireTime)(
      "zoneReleaseDelay", zoneReleaseDelay)("spawnWorker", spawnWorker)("releaseSettings", releaseSettings)(
      "releaseDelay", releaseDelay)("extraRejectTimeDelay", extraRejectTimeDelay)("spawnDelay", spawnDelay)(
      "minDistanceBetweenSpawns", minDistanceBetweenSpawns)("pedestrianSpeed", pedestrianSpeed)(
      "orderGoldReward", orderGoldReward)("orderMinPrice", orderMinPrice)("orderMaxPrice", orderMaxPrice)(
      "orderStartTime", orderStartTime)("orderBonuses", orderBonuses)("orderDistances", orderDistances)(
      "zoneShrinkDuration", zoneShrinkDuration)("brokenVehicleHealthPercent", brokenVehicleHealthPercent);
}
void PrisonersManagerData::Fields(engine::Archive& a) { a("settings", settings); }
void KitchenSettings::Fields(engine::Archive& a) {
  a("waitingWorker", waitingWorker)("cookingWorker", cookingWorker)("orderWorker", orderWorker)("leaveWorker",
                                                                                                leaveWorker);
}
void KitchenManagerData::Fields(engine::Archive& a) { a("settings", settings); }

}  // namespace minigames
