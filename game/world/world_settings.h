#pragma once
// How much of the world is loaded around the player, and how fast.

#include "engine/content/asset.h"

namespace world {

struct WorldSizeSettings {
  float sectionSize = 200, cellSize = 100;  // metres
  void Fields(engine::Archive& a);
};

struct WorldTraverseSettings {
  float cellsObserveRadius = 500;  // metres: nearer cells are loaded
  float cellsUnloadRadius = 400;   // metres: farther cells may go
  float sectionExpireTime = 5;     // seconds; not read
  int sectionsSiblingsCount = 3;   // active sections on each side of the player's own
  float observeRate = 1;           // seconds between two passes
  float cleanCellsRateTime = 10;   // seconds; not read
  int cleanCellsRateCount = 15;    // not read
  int maxCellsPerIteration = 9;    // loaded in one pass
  void Fields(engine::Archive& a);
};

class WorldSettings : public engine::Asset {
 public:
  WorldSizeSettings worldSize;
  bool packToScene = false;  // each cell becomes a scene of its own
  WorldTraverseSettings worldTraverseNormalQuality;
  WorldTraverseSettings worldTraverseLowQuality;  // on weak devices, and when memory runs low
  float preloadingExpiration = 30;                // seconds for which cells loaded ahead are kept
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace world
