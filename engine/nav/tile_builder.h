#pragma once
// Makes one tile of a navigation mesh from triangles. On any thread.

#include <memory>
#include <utility>

#include "engine/nav/navigation.h"

namespace engine {

// The triangles of a source, sorted into tiles.
class NavBuckets {
 public:
  NavBuckets(const NavSource& source, const Bounds& bounds, float tileSize, float border);
  const std::vector<int>& TrianglesOf(int x, int z) const;

 private:
  int _left = 0, _front = 0, _columns = 0, _rows = 0;
  std::vector<std::vector<int>> _buckets;
};

struct NavTileData {
  NavTileData() = default;
  NavTileData(NavTileData&& other) noexcept
      : bytes(std::exchange(other.bytes, nullptr)), size(std::exchange(other.size, 0)) {}
  NavTileData& operator=(NavTileData&& other) noexcept {
    std::swap(bytes, other.bytes);
    std::swap(size, other.size);
    return *this;
  }
  ~NavTileData();

  unsigned char* bytes = nullptr;  // its own, until a dtNavMesh takes them
  int size = 0;
};

// How far around a tile its neighbours' ground matters, in m.
float NavBorder(const NavAgentType& agent);
NavTileData BuildNavTile(const NavSource& source, const std::vector<int>& triangles,
                         const NavAgentType& agent, uint32_t areas, float tileSize, int x, int z);

}  // namespace engine
