// The questions that are asked of the road graph.

#include <algorithm>
#include <limits>
#include <queue>

#include "game/world/city/road_graph.h"

namespace world {

void RoadGraph::Index() {
  _next.resize(nodes.size());
  for (const Link& link : links) {
    _next[size_t(link.from)].push_back(link.to);
    _next[size_t(link.to)].push_back(link.from);
  }
  for (const std::vector<int>& next : _next) _mostNeighbours = std::max(_mostNeighbours, next.size());
  _net.assign(nodes.size(), -1);
  for (size_t first = 0; first < nodes.size(); ++first) {
    _grid.Add(int(first), Vec2(nodes[first].position.x, nodes[first].position.z));
    for (std::vector<int> open{int(first)}; !open.empty();) {
      size_t node = size_t(open.back());
      open.pop_back();
      if (_net[node] >= 0) continue;
      _net[node] = int(first);
      open.insert(open.end(), _next[node].begin(), _next[node].end());
    }
  }
}

int RoadGraph::NearestWith(Vec3 to, uint32_t tags, int net) const {
  int best = -1;
  float nearest = std::numeric_limits<float>::max();
  auto consider = [&](int index) {
    const Node& node = nodes[size_t(index)];
    if (!(tags >> node.Tag() & 1) || (net >= 0 && _net[size_t(index)] != net)) return false;
    float distance = (node.position - to).SqrLength();
    if (distance < nearest) nearest = distance, best = index;
    return false;
  };
  if (!to.IsFinite()) return -1;
  for (float reach : {20.0f, 80.0f, 300.0f}) {
    _grid.Any(Area::Around({to.x, to.z}, {2 * reach, 2 * reach}), consider);
    if (nearest <= reach * reach) return best;
  }
  for (size_t index = 0; index < nodes.size(); ++index) consider(int(index));
  return best;
}

std::vector<Vec3> RoadGraph::FindPath(Vec3 from, Vec3 to, const RoadRules& rules) const {
  int start = NearestWith(from, rules.tags, -1);
  int goal = start < 0 ? -1 : NearestWith(to, rules.tags, _net[size_t(start)]);
  if (goal < 0) return {};
  auto place = [&](int node) { return nodes[size_t(node)].position; };

  // Where turns count, a node is another place for each neighbour from which one comes to it.
  const size_t ways = rules.turn > 0 ? _mostNeighbours : 1;
  auto nodeOf = [ways](int place) { return place < 0 ? -1 : place / int(ways); };
  auto comingTo = [&](int node, int from) {
    const std::vector<int>& next = _next[size_t(node)];
    return node * int(ways) + (ways > 1 ? int(std::ranges::find(next, from) - next.begin()) : 0);
  };
  auto turn = [&](int last, int node, int next) {
    if (last < 0 || rules.turn <= 0) return 0.0f;
    const Vec3 before = (place(node) - place(last)).Normalized(),
               after = (place(next) - place(node)).Normalized();
    return rules.turn * (1 - Vec3::Dot(before, after));
  };

  std::vector<float> cost(nodes.size() * ways, std::numeric_limits<float>::max());
  std::vector<int> before(cost.size(), -1);
  using Entry = std::pair<float, int>;  // the least that a way through this place costs
  std::priority_queue<Entry, std::vector<Entry>, std::greater<>> open;
  const int first = start * int(ways);
  cost[size_t(first)] = 0;
  for (open.push({0, first}); !open.empty() && nodeOf(open.top().second) != goal;) {
    const int at = open.top().second, node = nodeOf(at), last = nodeOf(before[size_t(at)]);
    open.pop();
    for (int next : _next[size_t(node)]) {
      if (node == start && Vec3::Dot(place(next) - place(node), rules.heading) < 0) continue;
      int tag = nodes[size_t(next)].Tag();
      float through = cost[size_t(at)] + Vec3::Distance(place(node), place(next)) +
                      rules.penalties[size_t(tag)] + turn(last, node, next);
      const int there = comingTo(next, node);
      if (!(rules.tags >> tag & 1) || through >= cost[size_t(there)]) continue;
      cost[size_t(there)] = through, before[size_t(there)] = at;
      open.push({through + Vec3::Distance(place(next), place(goal)), there});
    }
  }
  std::vector<Vec3> path;
  for (int at = open.empty() ? -1 : open.top().second; at >= 0; at = before[size_t(at)])
    path.push_back(place(nodeOf(at)));
  std::reverse(path.begin(), path.end());
  return path;
}

}  // namespace world
