#pragma once
// Makes one tile of a navigation mesh from triangles. On any thread.

#include <memory>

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
  unsigned char* bytes = nullptr;  // for dtNavMesh, which frees them
  int size = 0;
};

// How far around a tile its neighbours' ground matters, in m.
float NavBorder(const NavAgentType& agent);
NavTileData BuildNavTile(const NavSource& source, const std::vector<int>& triangles, const NavAgentType& agent,
                         uint32_t areas, float tileSize, int x, int z);
void FreeNavTile(NavTileData& data);

}  // namespace engine
