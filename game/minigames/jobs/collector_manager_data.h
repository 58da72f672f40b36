#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace minigames {

// The rules of a collector's run.
struct CollectorRemoteConfig {
  float sessionDurationSeconds = 120;    // seconds; time limit of a run
  int obstaclesPerCollectibleCount = 2;  // obstacles placed around each collectible
  int collectiblesParallelCount = 10;    // collectibles on the field at once
  int collectiblesMaxCount = 100;        // collectibles of a full run
  float bonusTimePerCollectible = 3;     // seconds; time added per collectible
  int rewardXpMin = 60;                  // experience at progress 0
  int rewardXpMax = 180;                 // experience at progress 1
  int rewardMoneyMin = 200;              // money at progress 0
  int rewardMoneyMax = 500;              // money at progress 1
  float distanceToPlayerMin = 10;        // metres; nearest slot distance from the player for a collectible
  float distanceToPlayerMax = 30;        // metres; farthest slot distance from the player for a collectible
  float obstacleMinRadius = 5;           // metres; nearest slot distance from a collectible for its obstacles
  float obstacleMaxRadius = 10;  // metres; farthest slot distance from a collectible for its obstacles
  void Fields(engine::Archive& a);
};

class CollectorManagerData : public engine::Asset, public CollectorRemoteConfig {
 public:
  core::WorkerSettings* worker = nullptr;
  void Fields(engine::Archive& a) override;
};

}  // namespace minigames
