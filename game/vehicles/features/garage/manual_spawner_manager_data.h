#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace vehicles {

// Where a boat that the player calls may appear. Metres.
struct BoatSpawnSettings {
  float searchRadius = 40;
  float height = 0.5f;  // above the water
  float searchStep = 5;
  float clearance = 0.5f;
  void Fields(engine::Archive& a);
};
// Vehicles that the player calls.
class ManualSpawnerManagerData : public engine::Asset {
 public:
  core::WorkerSettings* releaseWorker = nullptr;
  npc::UnitReleaseSettings* releaseSettings = nullptr;
  float spawnRadius = 10;      // metres ahead of the camera
  float spawnRadiusError = 5;  // and so far from there
  float spawnHeight = 2;       // dropped from there
  BoatSpawnSettings boatSpawn;
  core::WordIDs messageErrorSpawnImpossible = core::kEmptyWord;
  void Fields(engine::Archive& a) override;
};

}  // namespace vehicles
