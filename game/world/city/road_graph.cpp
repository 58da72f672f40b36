#include "game/world/city/road_graph.h"

#include <array>
#include <map>

namespace world {

RoadGraph::RoadGraph(const Streets& streets, const FreeRoads& roads) {
  const auto& junctions = streets.Junctions();
  auto add = [&](Vec2 at, bool isRoad, float yaw) {
    nodes.push_back({{at.x, isRoad ? 0 : Terrain::kLevel, at.y}, isRoad, yaw});
    return int(nodes.size()) - 1;
  };
  // One road node on each junction, and one pavement node in each of its four corners: north-east, north-west,
  // south-west, south-east.
  std::vector<int> middle;
  std::vector<std::array<int, 4>> corners;
  for (const Junction& j : junctions) {
    middle.push_back(add(j.at, true, j.arms & (kNorth | kSouth) ? 0 : 90));
    Vec2 off = j.half + Vec2(kPavementOffset - 8, kPavementOffset - 8);
    std::array<int, 4> own;
    for (int i = 0; i < 4; ++i) {
      Vec2 side(i == 0 || i == 3 ? off.x : -off.x, i < 2 ? off.y : -off.y);
      own[size_t(i)] = add(j.at + side, false, 0);
    }
    corners.push_back(own);
    // Around the junction: over a street that leaves on this side, or along the closed side.
    for (int i = 0; i < 4; ++i) links.push_back({own[size_t(i)], own[size_t((i + 1) & 3)]});
  }
  for (const Stretch& stretch : streets.Stretches()) {
    const Street& street = streets.All()[size_t(stretch.street)];
    size_t a = size_t(stretch.from), b = size_t(stretch.to);
    Vec2 from = junctions[a].at, to = junctions[b].at, way = (to - from).Normalized(), right(way.y, -way.x);
    float length = Vec2::Distance(from, to), yaw = street.alongX ? 90.0f : 0.0f;
    int steps = std::max(1, int(std::round(length / kSpacing)));
    float spacing = length / float(steps);
    int last = middle[a];
    for (int i = 1; i < steps; ++i) {
      int next = add(from + way * (spacing * float(i)), true, yaw);
      links.push_back({last, next});
      last = next;
    }
    links.push_back({last, middle[b]});
    // The pavements on both sides; the nodes next to the corners are left out, they would stand too close.
    float off = street.halfWidth + kPavementOffset - 8;
    for (int hand = -1; hand <= 1; hand += 2) {
      // Corner of each end that lies on this hand.
      size_t cornerA = street.alongX ? (hand > 0 ? 3 : 0) : (hand > 0 ? 0 : 1);
      size_t cornerB = street.alongX ? (hand > 0 ? 2 : 1) : (hand > 0 ? 3 : 2);
      int before = corners[a][cornerA];
      for (int i = 2; i < steps - 1; ++i) {
        int next = add(from + way * (spacing * float(i)) + right * (off * float(hand)), false, yaw);
        links.push_back({before, next});
        before = next;
      }
      links.push_back({before, corners[b][cornerB]});
    }
  }
  for (const FreeRoad& road : roads.All()) AddRoad(road);
  Index();
}

void RoadGraph::AddRoad(const FreeRoad& road) {
  int last = Nearest(road.At(0).at, true), end = Nearest(road.At(road.Length()).at, true);
  if (last < 0) return;
  int steps = std::max(1, int(std::round(road.Length() / kSpacing)));
  for (int i = 1; i < steps; ++i) {
    Station station = road.At(road.Length() * float(i) / float(steps));
    nodes.push_back({station.at, true, std::atan2(station.way.x, station.way.y) * engine::kRadToDeg});
    links.push_back({std::exchange(last, int(nodes.size()) - 1), int(nodes.size()) - 1});
  }
  links.push_back({last, end});
}

}  // namespace world
