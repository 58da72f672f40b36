/*
 * Holds what the boat traffic is tuned by: the boats to choose from, the people and driving
 * settings to use, and the distances and times of the trips.
 */
#pragma once

#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace npc {

struct BoatTrafficUnit {
  core::UnitSettings* unit = nullptr;
  float weight = 1;  // how often it comes, against the others
  float GetWeight() const { return weight; }
  void Fields(engine::Archive& a);
};
// Metres and seconds.
struct BoatTrafficSettings {
  bool spawn = true;
  // Riders are counted, and one who has left his boat still takes a place until it is released.
  int totalSpawnLimit = 3;
  float spawnInterval = 4;
  float shoreDistance = 50;
  // Measured from the camera, whereas shoreDistance is measured from the player.
  float minSpawnDistance = 80, maxSpawnDistance = 140;
  float minTravelDistance = 150, maxTravelDistance = 300;
  float sampleDistance = 20;
  float minDistanceBetweenSpawns = 30;
  float spawnHeight = 0.5f;
  void Fields(engine::Archive& a);
};

class BoatsManagerData : public engine::Asset {
 public:
  std::vector<BoatTrafficUnit> boats;
  core::CharactersCatalog* characters = nullptr;
  vehicles::DriverSettings* driverSettings = nullptr;
  UnitReleaseSettings* releaseSettings = nullptr;
  BoatTrafficSettings traffic;
  void Fields(engine::Archive& a) override;
};

}  // namespace npc
