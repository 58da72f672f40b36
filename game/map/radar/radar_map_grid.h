#pragma once
// Lays the map's tiles over a box as they come, and switches off those that nobody sees.

#include <functional>
#include <vector>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "engine/math/vec.h"
#include "engine/render/texture.h"

namespace engine {
class Box;
}  // namespace engine

namespace map {

struct RadarViewportCulling {
  // Whether an area in the units of `space` can be seen, by the upright box around it, however it is turned. True
  // without a viewport.
  static bool Overlaps(engine::Box& space, engine::Rect area, engine::Box* viewport);
};

class RadarMapGrid : public engine::Tracked {
 public:
  using TileSource =
      std::function<engine::Task<engine::TextureRef>(int column, int row)>;  // null: stays empty

  explicit RadarMapGrid(engine::Box& root);
  // The tiles nearest to the map coordinate `first` come first.
  void Build(int gridSize, TileSource source, engine::Vec2 first = {});
  void UpdateVisibility(engine::Box* viewport);
  bool IsBuilding() const { return !_build.IsDone(); }
  void Dispose() { Clear(); }

  engine::Event<> ChangedEvent;  // a tile has come

 private:
  static engine::Task<> LoadTiles(engine::Ref<RadarMapGrid> self, int gridSize, TileSource source,
                                  engine::Vec2 first);
  void MakeTile(int column, int row, float cell, engine::TextureRef picture);
  void Clear();

  engine::Ref<engine::Box> _root;
  std::vector<engine::Ref<engine::Box>> _tiles;
  engine::Task<> _build = engine::Task<>::Done();
  int _version = 0;  // a build ends when it is no longer its own
};

}  // namespace map
