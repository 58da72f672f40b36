#pragma once
// Finds the things of a list that lie near a place, without looking at all of them.

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <unordered_map>
#include <vector>

#include "game/world/city/city_data.h"

namespace world {

class GridIndex {
 public:
  explicit GridIndex(float cellSize) : _cellSize(cellSize) {}

  void Add(int index, const Area& area) {
    ForEachKey(area, [&](int64_t key) { _cells[key].push_back(index); });
  }
  void Add(int index, Vec2 at) { Add(index, Area::Around(at, {})); }

  // All that may touch the area, each once and in the order of the list.
  std::vector<int> Near(const Area& area) const {
    std::vector<int> found;
    Any(area, [&](int index) { return found.push_back(index), false; });
    std::sort(found.begin(), found.end());
    found.erase(std::unique(found.begin(), found.end()), found.end());
    return found;
  }
  // Whether the test holds for one that may touch the area. It may be asked twice about the same one.
  template <class Test>
  bool Any(const Area& area, Test test) const {
    bool holds = false;
    ForEachKey(area, [&](int64_t key) {
      auto cell = holds ? _cells.end() : _cells.find(key);
      if (cell != _cells.end()) holds = std::any_of(cell->second.begin(), cell->second.end(), test);
    });
    return holds;
  }

 private:
  template <class Use>
  void ForEachKey(const Area& area, Use use) const {
    auto cell = [this](float v) { return int64_t(std::floor(v / _cellSize)); };
    for (int64_t z = cell(area.z0), lastZ = cell(area.z1); z <= lastZ; ++z) {
      for (int64_t x = cell(area.x0), lastX = cell(area.x1); x <= lastX; ++x) use(z * (int64_t(1) << 32) + x);
    }
  }

  float _cellSize;  // metres
  std::unordered_map<int64_t, std::vector<int>> _cells;
};

}  // namespace world
