#pragma once

#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace shop {

struct RentSpawnCollectionItem {
  state::ItemObject* item = nullptr;  // a weapon, a vehicle or health
  int count = 1;                      // rounds, or percent of his health
  core::SpriteReference iconOverride;
  void Fields(engine::Archive& a);
};
struct RentSpawnCollection {
  int level = 0;                               // of the wanted stars
  std::vector<RentSpawnCollectionItem> items;  // the first that he can use is offered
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

// A heal, offered while he is badly hurt.
struct HealthUpData {
  state::ItemObject* HealthItem = nullptr;
  int Count = 50;             // percent of his health
  float HealthLowValue = 30;  // hit points; at or below it
  core::SpriteReference Icon;
  void Fields(engine::Archive& a);
};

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
  HealthUpData healthUpData;
  core::SpriteReference adsIconTexture;           // over what is lent for an advert
  core::SpriteReference shopIconTexture;          // over what is sold, once the free goes are used up
  core::SpriteReference shopIconInactiveTexture;  // and before
  void Fields(engine::Archive& a) override;
};

}  // namespace shop
