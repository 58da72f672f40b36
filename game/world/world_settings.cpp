#include "game/world/world_settings.h"

#include "engine/data/archive.h"

ENGINE_ASSET(world::WorldSettings);

namespace world {

void WorldSizeSettings::Fields(engine::Archive& a) { a("sectionSize", sectionSize)("cellSize", cellSize); }

void WorldTraverseSettings::Fields(engine::Archive& a) {
  a("cellsObserveRadius", cellsObserveRadius)("cellsUnloadRadius", cellsUnloadRadius);
  a("sectionExpireTime", sectionExpireTime)("sectionsSiblingsCount", sectionsSiblingsCount);
  a("observeRate", observeRate)("maxCellsPerIteration", maxCellsPerIteration);
  a("cleanCellsRateTime", cleanCellsRateTime)("cleanCellsRateCount", cleanCellsRateCount);
}

void WorldSettings::Fields(engine::Archive& a) {
  a("worldSize", worldSize)("packToScene", packToScene)("preloadingExpiration", preloadingExpiration);
  a("worldTraverseNormalQuality", worldTraverseNormalQuality)("worldTraverseLowQuality",
                                                              worldTraverseLowQuality);
}

void WorldSettings::Check(const std::function<void(std::string)>& report) const {
  if (worldSize.cellSize <= 0 || worldSize.sectionSize < worldSize.cellSize) {
    report("worldSize: a cell must be larger than nothing and fit into a section");
  }
}

}  // namespace world
