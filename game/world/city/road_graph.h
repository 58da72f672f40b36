#pragma once
// The nodes that traffic and pedestrians travel by. Road nodes stand on the centre lines 12.5 m apart, with one on
// every junction; pavement nodes stand 10 m from the centre lines, and crossings join the corners directly.

#include <cstdint>
#include <vector>

#include "game/world/city/streets.h"
#include "game/world/city/terrain.h"

namespace world {

struct RoadGraph {
  RoadGraph() = default;
  RoadGraph(const Streets& streets, const Terrain& terrain);

  static constexpr float kSpacing = 12.5f;      // metres between road nodes
  static constexpr float kPavementOffset = 10;  // metres from the centre line

  struct Node {
    Vec3 position;
    bool isRoad = false;
    float yaw = 0;  // along the street
  };
  struct Link {
    int from, to;
    bool isCrossing = false;
  };
  std::vector<Node> nodes;
  std::vector<Link> links;  // each once, good both ways

  int Nearest(Vec3 to, bool road) const;  // -1 when there is none
};

}  // namespace world
