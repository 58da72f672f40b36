#pragma once
// What pets can do, find and suffer (content/pets/pets.json).

#include "engine/content/asset.h"
#include "game/core/base/forward.h"
#include "game/core/base/tags_layers.h"

namespace engine {
class Template;
}

namespace pets {

class PetDigRewardsConfig;
class PetInfoConfig;
class PetPoopConfig;
class PetVehicleCollisionConfig;

class PetsData : public engine::Asset {
 public:
  bool Enabled = false;
  bool EnabledTeleportInHospitalAndPrison = true;
  void Fields(engine::Archive& a) override;
};
struct PetsRemoteConfig {
  bool enabled = false;
  bool enabledTeleportInHospitalAndPrison = false;
  void Fields(engine::Archive& a);
};

class PetsSettings : public engine::Asset {
 public:
  PetsData* Data = nullptr;
  state::PetObject* WithoutPet = nullptr;  // stands for having none out
  core::PetsCatalog* Catalog = nullptr;
  PetInfoConfig* InfoConfig = nullptr;
  PetDigRewardsConfig* DigRewards = nullptr;
  PetVehicleCollisionConfig* VehicleCollision = nullptr;
  PetPoopConfig* PoopConfig = nullptr;
  engine::Template* InteractiveMenuPrefab = nullptr;
  core::LayerSet LayersTarget;  // of whom it may attack
  int MaxHp = 0;                // of every pet

  float SpawnInterval = 1, SpawnRadius = 3, MaxSpawnErrorDistance = 10;  // s, m, m
  int MaxSpawnAttempts = 5;
  float RadiusFollowingPlayer = 15;   // m: the leash
  float AttackerSpottingRadius = 30;  // m round the player in which his attackers are found
  float AttackReachBonus = 4;         // m
  float TeleportDistance = 80;        // m at which it comes to him at once after a drive or a ride
  float CheckPositionInterval = 2;    // s
  float CoinPickupDistance = 2, FrontOffsetPlayer = 5, FollowWanderRadius = 5;  // m

  float SatietyDecreaseInterval = 60;   // s
  float SatietyDecreasePercent = 2.5f;  // of a full pet
  int HealHp = 10;                      // by stroking
  int ReviveTokenCost = 20, FeedTokenCost = 10;
  float DefaultActionCooldown = 10, DigCooldown = 30;  // s
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace pets
