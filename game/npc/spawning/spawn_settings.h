#pragma once

#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace npc {

// A spawned unit may go when it is old enough and has been out of view long enough.
class UnitReleaseSettings : public engine::Asset {
 public:
  float minLifeTime = 0;             // seconds
  float frontOutOfViewDistance = 0;  // metres from the camera, ahead
  float backOutOfViewDistance = 0;   // and behind it
  float minOutOfViewTime = 0;        // seconds
  void Fields(engine::Archive& a) override;
};

// How many people walk the streets, where they appear, and how fast they go. Metres, seconds, degrees.
class PedestriansSettings : public engine::Asset {
 public:
  core::WorkerSettings* spawnWorker = nullptr;
  UnitReleaseSettings* releaseSettings = nullptr;
  float releaseDelay = 0.2f;
  float navigateCustomerDelay = 1;
  float minSpawnDelay = 5;
  float maxSpawnDelay = 8;
  float minEachNpcSpawnDelay = 0.4f;
  float maxEachNpcSpanDelay = 0.7f;
  float playerMaxHoldingTime = 10;
  float minSpawnDistance = 20;
  float maxSpawnDistance = 40;
  float frontSpawnOffset = 100;
  float minTravelDistance = 60;
  float maxTravelDistance = 90;
  float playerDistanceDelta = 30;
  int totalSpawnLimit = 25;
  int minSpawnCount = 2;
  int maxSpawnCount = 3;
  float minWalkSpeed = 1.2f;
  float maxWalkSpeed = 2.1f;
  float minRunSpeed = 4;
  float maxRunSpeed = 5.3f;
  float spawnAngle = 60;
  float minDistanceBetweenSpawns = 20;
  float minDistanceFromStartPositionToPath = 10;
  float maxWaypointDeviation = 5;
  float spawnInFrontChance = 0.8f;
  float defaultPlayerSpeed = 5;
  float pathAheadTime = 20;
  float MaxEachNpcSpawnDelay() const { return maxEachNpcSpanDelay; }
  float SpawnFrontChance() const { return spawnInFrontChance; }
  void Fields(engine::Archive& a) override;
};

// The same for traffic.
class RidersSettings : public engine::Asset {
 public:
  core::WorkerSettings* spawnWorker = nullptr;
  UnitReleaseSettings* releaseSettings = nullptr;
  float minSpawnDelay = 0.1f;
  float maxSpawnDelay = 0.2f;
  float releaseDelay = 0.2f;
  float playerMaxHoldingTime = 10;
  int totalCount = 10;
  int minSpawnCount = 2;
  int maxSpawnCount = 3;
  float minDistanceBetweenSpawns = 30;
  float minSpawnForwardDistance = 90;
  float maxSpawnForwardDistance = 120;
  float minSpawnDistance = 40;
  float maxSpawnDistance = 60;
  float maxSpawnDistanceDeviation = 10;
  float minTravelDistance = 100;
  float maxTravelDistance = 200;
  float playerDistanceDelta = 10;
  float minWanderDistance = 100;
  float maxWanderDistance = 200;
  float fovAngle = 70;
  float simpleRoadHalfWidth = 2.5f;
  float maxWaypointDeviation = 0.5f;
  float waypointDeviationChance = 0.1f;
  int maxEmptyCars = 8;      // wrecks, and those whose driver has left; above it the farthest goes
  int maxEmptyCarsWeak = 5;  // the same on a weak device
  float FOV() const { return fovAngle; }
  float WaypointDeviation() const { return maxWaypointDeviation; }
  void Fields(engine::Archive& a) override;
};

// How many of which units a place keeps.
class SpawnGroupSettings : public engine::Asset {
 public:
  int maxCount = 0;
  bool randomize = false;
  bool spawnNextUnused = false;
  bool skipExists = false;
  std::vector<core::UnitSettings*> variants;
  float spawnChance = 1;
  bool useDayPeriod = false;
  core::DayPeriod dayPeriod = core::DayPeriod::Night;
  void Fields(engine::Archive& a) override;
};

// Keeps units at fixed places around the player. Metres and seconds.
class StaticSpawnerSettings : public engine::Asset {
 public:
  core::WorkerSettings* observeWorker = nullptr;
  float minDistance = 120;
  float maxDistance = 160;
  float cooldown = 0;
  float predictionTime = 5;
  float minLifeTime = 10;
  float deactivationDistance = 50;
  float minCooldownDistance = 100;
  int crowdedFrom = 0;  // with so many units out, random ones that are left behind go sooner; 0: never
  void Fields(engine::Archive& a) override;
};

}  // namespace npc
