#pragma once
// Lays the grid over what stands in the world, and gives each thing to one cell.

#include <vector>

#include "game/world/streaming/world_grid.h"
#include "game/world/world_settings.h"

namespace world {

struct WorldItem {
  engine::Vec3 center;
  BoundsModel bounds;  // not set for what is not seen
};

struct WorldBuildResult {
  int columns = 0, rows = 0;
  std::vector<SectionModel> sections;
  std::vector<std::vector<std::vector<int>>> items;  // by section and cell: the indices of its items
};

class WorldBuilder {
 public:
  explicit WorldBuilder(const WorldSizeSettings& sizes) : _sizes(sizes) {}
  // The grid begins at the least x and z of the items. One on a border goes to the earlier cell, one outside nowhere.
  WorldBuildResult Build(const std::vector<WorldItem>& items) const;

 private:
  WorldSizeSettings _sizes;
};

}  // namespace world
