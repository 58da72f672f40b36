// The questions that are asked of the road graph.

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

  std::vector<float> cost(nodes.size(), std::numeric_limits<float>::max());
  std::vector<int> before(nodes.size(), -1);
  using Entry = std::pair<float, int>;  // the least that a way through this node costs
  std::priority_queue<Entry, std::vector<Entry>, std::greater<>> open;
  cost[size_t(start)] = 0;
  for (open.push({0, start}); !open.empty() && open.top().second != goal;) {
    int node = open.top().second;
    open.pop();
    for (int next : _next[size_t(node)]) {
      if (node == start && Vec3::Dot(place(next) - place(node), rules.heading) < 0) continue;
      int tag = nodes[size_t(next)].Tag();
      float through =
          cost[size_t(node)] + Vec3::Distance(place(node), place(next)) + rules.penalties[size_t(tag)];
      if (!(rules.tags >> tag & 1) || through >= cost[size_t(next)]) continue;
      cost[size_t(next)] = through, before[size_t(next)] = node;
      open.push({through + Vec3::Distance(place(next), place(goal)), next});
    }
  }
  std::vector<Vec3> path;
  for (int node = open.empty() ? -1 : goal; node >= 0; node = before[size_t(node)])
    path.push_back(place(node));
  std::reverse(path.begin(), path.end());
  return path;
}

}  // namespace world
