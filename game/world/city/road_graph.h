#pragma once
// The nodes that traffic and pedestrians travel by. Road nodes stand on the centre lines 12.5 m apart, with one on
// every junction; pavement nodes stand 10 m from the centre lines, and crossings join the corners directly.
// No link joins a road node with a pavement node. Any thread may ask.

#include <array>
#include <cstdint>
#include <vector>

#include "game/world/city/free_roads.h"
#include "game/world/city/grid_index.h"
#include "game/world/city/streets.h"
#include "game/world/city/terrain.h"

namespace world {

constexpr int kRoadTag = 1, kPavementTag = 2;

struct RoadRules {
  uint32_t tags = ~0u;                // a bit for each tag that may be used
  std::array<float, 32> penalties{};  // by tag: metres that each of its nodes counts more
  Vec3 heading;                       // the way never sets out against it
  float turn = 0;                     // metres that a turn by a right angle counts more
};

struct RoadGraph {
  RoadGraph() = default;
  RoadGraph(const Streets& streets, const FreeRoads& roads);

  static constexpr float kSpacing = 12.5f;      // metres between road nodes
  static constexpr float kPavementOffset = 10;  // metres from the centre line

  struct Node {
    Vec3 position;
    bool isRoad = false;
    float yaw = 0;  // along the street
    int Tag() const { return isRoad ? kRoadTag : kPavementTag; }
  };
  struct Link {
    int from, to;
  };
  std::vector<Node> nodes;
  std::vector<Link> links;  // each once, good both ways

  const std::vector<int>& NeighboursOf(int node) const { return _next[size_t(node)]; }
  // -1 when there is none.
  int Nearest(Vec3 to, bool road) const {
    return NearestWith(to, 1u << (road ? kRoadTag : kPavementTag), -1);
  }
  // The places of the nodes on the cheapest way: from the allowed node nearest to `from`, to the one nearest to `to`
  // that can be reached from there. Empty when there is none. City::FindRoadPath does it on a worker.
  std::vector<Vec3> FindPath(Vec3 from, Vec3 to, const RoadRules& rules = {}) const;

 private:
  void AddRoad(const FreeRoad& road);
  void Index();
  int NearestWith(Vec3 to, uint32_t tags, int net) const;  // net -1: any

  std::vector<std::vector<int>> _next;
  size_t _mostNeighbours = 1;
  std::vector<int> _net;  // by node: the same number for all that are joined
  GridIndex _grid{40};
};

}  // namespace world
