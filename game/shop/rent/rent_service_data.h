#pragma once

#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace shop {

struct RentSpawnCollectionItem {
  state::ItemObject* item = nullptr;
  int count = 1;
  void Fields(engine::Archive& a);
};
struct RentSpawnCollection {
  int level = 0;  // of the wanted stars
  std::vector<RentSpawnCollectionItem> items;
  void Fields(engine::Archive& a);
};

struct RentSpawnRemoteCollectionItem {
  int id = 0;
  int count = 0;
  void Fields(engine::Archive& a);
};
struct RentSpawnRemoteCollection {
  int level = 0;
  std::vector<RentSpawnRemoteCollectionItem> items;
  void Fields(engine::Archive& a);
};
struct RentRemoteConfig {
  float spawnOfferDuration = 0, spawnOfferDelay = 0;  // seconds
  std::vector<RentSpawnRemoteCollection> spawnCollections;
  void Fields(engine::Archive& a);
};

// Not built yet: the screens of the rent.
class RentServiceData : public engine::Asset {
 public:
  float vehicleDuration = 80;  // seconds of game time; length of a vehicle rent
  float weaponDuration = 80;   // seconds of game time; length of a weapon rent
  float alertPercent = 0.2f;   // fraction; a rent whose remaining fraction is at or below this is alerted
  // settings (enabled, rate) of this service's worker and of the spawn offers' worker
  core::WorkerSettings* worker = nullptr;
  float spawnOfferDuration = 15;  // seconds
  float spawnOfferDelay = 1;      // seconds
  float spawnSearchRadius = 30;   // metres
  std::vector<state::ItemObject*> limitedOfferItems;
  int adOfferDailyVehicles = 3;
  int adOfferDailyWeapons = 3;
  int adOfferWeaponAmmo = 50;
  std::vector<RentSpawnCollection> spawnCollections;
  void Fields(engine::Archive& a) override;
};

}  // namespace shop
