#include "game/pets/pets_settings.h"

#include "engine/content/content.h"
#include "engine/data/archive.h"
#include "game/core/catalogues/catalogues.h"
#include "game/pets/body/pet_vehicle_trigger_receiver.h"
#include "game/pets/care/pet_dig_rewards.h"
#include "game/pets/care/pet_info_config.h"
#include "game/pets/care/pet_poop_spawner.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(pets::PetsData);
ENGINE_ASSET(pets::PetsSettings);

namespace pets {

void PetsData::Fields(engine::Archive& a) {
  a("Enabled", Enabled)("EnabledTeleportInHospitalAndPrison", EnabledTeleportInHospitalAndPrison);
}
void PetsRemoteConfig::Fields(engine::Archive& a) {
  a("enabled", enabled)("enabledTeleportInHospitalAndPrison", enabledTeleportInHospitalAndPrison);
}
void PetsSettings::Fields(engine::Archive& a) {
  a("Data", Data)("WithoutPet", WithoutPet)("Catalog", Catalog)("InfoConfig", InfoConfig);
  a("DigRewards", DigRewards)("VehicleCollision", VehicleCollision);
  a("PoopConfig", PoopConfig)("InteractiveMenuPrefab", InteractiveMenuPrefab)("LayersTarget", LayersTarget);
  a("MaxHp", MaxHp)("SpawnInterval", SpawnInterval)("SpawnRadius", SpawnRadius);
  a("MaxSpawnErrorDistance", MaxSpawnErrorDistance)("MaxSpawnAttempts", MaxSpawnAttempts);
  a("RadiusFollowingPlayer", RadiusFollowingPlayer)("AttackerSpottingRadius", AttackerSpottingRadius);
  a("AttackReachBonus", AttackReachBonus)("TeleportDistance", TeleportDistance);
  a("CheckPositionInterval", CheckPositionInterval)("CoinPickupDistance", CoinPickupDistance);
  a("FrontOffsetPlayer", FrontOffsetPlayer)("FollowWanderRadius", FollowWanderRadius);
  a("SatietyDecreaseInterval", SatietyDecreaseInterval)("SatietyDecreasePercent", SatietyDecreasePercent);
  a("HealHp", HealHp)("ReviveTokenCost", ReviveTokenCost, engine::AtLeast(0))("FeedTokenCost", FeedTokenCost,
                                                                              engine::AtLeast(0));
  a("DefaultActionCooldown", DefaultActionCooldown)("DigCooldown", DigCooldown);
}

void PetsSettings::Check(const std::function<void(std::string)>& report) const {
  if (MaxHp < 1) report("MaxHp: every pet would be born dead");
  if (!LayersTarget.mask) report("LayersTarget: no pet would ever fight");
}

}  // namespace pets
