/*
 * Builds a route from three parts: a stretch over the mesh from the player, a way along the road
 * or pavement graph, and a stretch over the mesh to the target. GetPath stores the request, Search
 * fills both stretches and starts the graph search, and its callback joins the parts as they are
 * or passes the road to Optimize to be trimmed and judged. The steps share _playerToRoad and
 * _roadToTarget, so their order matters and one object serves one request at a time.
 */
#include "game/map/routes/road_path_handler.h"

#include "game/npc/traffic/path_handler.h"

namespace map {
namespace {

using engine::Vec3;
using Path = RoadPathHandler::Path;

// The sum of the squares of its segments: a road of many short ones weighs little against one long stretch.
float SquaredLength(const Path& path) {
  // Ten pieces of 10 m give 1000, one stretch of 100 m gives 10000; an empty path or a single
  // point gives 0.
  float sum = 0;
  for (size_t i = 1; i < path.size(); ++i) sum += (path[i] - path[i - 1]).SqrLength();
  return sum;
}

}  // namespace

bool RoadPathHandler::IsNotWalkable(Vec3 position, bool isDriver) {
  // Stays set after the call: IsNotWalkableArea and Stretch choose the mesh by it.
  _isDriver = isDriver;
  return IsNotWalkableArea(position);
}

bool RoadPathHandler::IsNotWalkableArea(Vec3 position) const {
  Vec3 nearest;
  return _isDriver
             ? !_pathHandler.GetNearestVehiclePosition(position, nearest, MaxSearchDistanceOnNavmesh)
             : !_pathHandler.GetNearestPedestrianPosition(position, nearest, MaxSearchDistanceOnNavmesh);
}

bool RoadPathHandler::TryFindNearestRoadPositions(Vec3 player, Vec3 target, Vec3& nearPlayer,
                                                  Vec3& nearTarget) const {
  auto find = [&](Vec3 position, Vec3& found) {
    std::optional<Vec3> node = _pathHandler.GetNearestRoadNode(position);
    if (_isOnPavement) node = PavementBeside(node, position);
    bool isNear = node && (*node - position).SqrLength() <= (target - player).SqrLength();
    found = isNear ? *node : Vec3();
    return isNear;
  };
  // Both searches run before the results are combined, so each output is written even when the
  // other search fails.
  bool hasPlayers = find(player, nearPlayer), hasTargets = find(target, nearTarget);
  return hasPlayers && hasTargets;
}

// None on bridges and in the hills.
std::optional<Vec3> RoadPathHandler::PavementBeside(std::optional<Vec3> road, Vec3 position) const {
  constexpr float kBeside = 30;  // m
  std::optional<Vec3> pavement = _pathHandler.GetNearestPavementNode(position);
  const bool isBeside = road && pavement && Vec3::Distance(*road, *pavement) < kBeside;
  return isBeside ? pavement : std::nullopt;
}

Path RoadPathHandler::Stretch(Vec3 from, Vec3 to) const {
  Path path;
  bool isFound = _isDriver ? _pathHandler.IsReachableByVehicle(from, to, path, MaxSearchDistanceOnNavmesh)
                           : _pathHandler.IsReachableByPedestrian(from, to, path, MaxSearchDistanceOnNavmesh);
  return isFound ? path : Path();
}

void RoadPathHandler::GetPath(Vec3 player, Vec3 target, bool isDriver, std::function<void(Path)> onCompleted,
                              bool roadNodesOnly) {
  _player = player, _target = target, _isDriver = isDriver;
  if (isDriver || roadNodesOnly) return Search(std::move(onCompleted), roadNodesOnly);
  _isOnPavement = true;
  Search(
      [self = shared_from_this(), onCompleted](Path pavement) {
        // Empty also when Optimize judged the pavement not worth it. The flag must fall before the
        // second Search, which picks the graph by it.
        if (!pavement.empty()) return onCompleted(std::move(pavement));
        self->_isOnPavement = false;
        self->Search(onCompleted, false);
      },
      false);
}

void RoadPathHandler::Search(std::function<void(Path)> onCompleted, bool roadNodesOnly) {
  Vec3 nearPlayer, nearTarget;
  if (!TryFindNearestRoadPositions(_player, _target, nearPlayer, nearTarget)) return onCompleted({});
  _playerToRoad = Stretch(_player, nearPlayer);
  _roadToTarget = Stretch(nearTarget, _target);
  // The answer may come in a later frame, so this holds the handler alive and has its own copy of
  // nearTarget.
  auto onRoad = [self = shared_from_this(), onCompleted, roadNodesOnly, nearTarget](Path road) {
    constexpr float kSame = 1;  // m
    const bool endsAtTheSea = !road.empty() && Vec3::Distance(road.back(), nearTarget) > kSame;
    if (self->_isOnPavement && endsAtTheSea) return onCompleted({});
    if (!roadNodesOnly) return onCompleted(self->Optimize(std::move(road)));
    onCompleted(road.size() > 1 ? self->Joined(road) : Path());
  };
  if (_isOnPavement) return _pathHandler.CreatePavementPath(nearPlayer, nearTarget, onRoad, true);
  _pathHandler.CreateRoadPath(nearPlayer, nearTarget, onRoad, roadNodesOnly);
}

Path RoadPathHandler::Optimize(Path road) {
  if (road.size() <= 2) return {};
  JoinLater(road);
  // Where the target has no mesh, every stretch to it would count as the shortest, and no road would be left.
  if (!_roadToTarget.empty()) LeaveEarlier(road);
  // All three tests compare squares. With the target 100 m off, direct is 10000: the road's sum
  // may reach 20000, and each stretch must stay below 8500, so a straight one of 92 m (8464)
  // passes and one of 93 m (8649) does not.
  float direct = (_target - _player).SqrLength();
  bool isWorthIt = road.size() > 2 && direct >= MultiplierRoadPath * SquaredLength(road) &&
                   SquaredLength(_playerToRoad) < MultiplierDistancePlayerToTarget * direct &&
                   SquaredLength(_roadToTarget) < MultiplierDistancePlayerToTarget * direct;
  if (!isWorthIt) return {};
  // Comes after the judging, because it moves points from the stretches to the road and so changes
  // the sums.
  if (_isDriver) KeepRight(road);
  return Joined(road);
}

// In the middle of the street he would meet the traffic head-on. Where he joins and leaves it belongs to it.
void RoadPathHandler::KeepRight(Path& road) {
  constexpr npc::WaypointSettings kLane{.SimpleRoadHalfWidth = 2.5f};
  // The joining point is taken out of the stretch, or Joined would put it in twice.
  if (!_playerToRoad.empty()) road.insert(road.begin(), _playerToRoad.back()), _playerToRoad.pop_back();
  if (!_roadToTarget.empty())
    road.push_back(_roadToTarget.front()), _roadToTarget.erase(_roadToTarget.begin());
  road = npc::PathHandler::ProcessRoadPath(road, kLane);
  // The ends of the way are straightened, which would draw a street without a bend slantwise into the other lane.
  constexpr float kJoins = 20, kLeaves = 8;  // m; a goal across the street can be met from beside it
  auto inLane = [](float metres, Vec3 end, Vec3 next) {
    // At most half the way to the next point: on a first segment of 30 m the joining point lies 15
    // m along, not 20.
    return Vec3::MoveTowards(end, next, std::min(metres, Vec3::Distance(end, next) / 2));
  };
  const size_t last = road.size() - 1;
  // The rear point goes in first, while `last` is still right; an insertion at the front would
  // shift it.
  road.insert(road.begin() + long(last), inLane(kLeaves, road[last], road[last - 1]));
  road.insert(road.begin() + 1, inLane(kJoins, road[0], road[1]));
}

void RoadPathHandler::JoinLater(Path& road) {
  size_t join = 0;
  for (; join + 1 < road.size(); ++join) {
    // Moves the joining point on while the stretch grows no longer, and stops at the first that
    // does; a shorter one beyond it is not looked for.
    Path stretch = Stretch(_player, road[join + 1]);
    if (SquaredLength(stretch) > SquaredLength(_playerToRoad)) break;
    _playerToRoad = std::move(stretch);
  }
  // Drops the joined point too, since the stretch leads there. If every point was passed, the road
  // is empty and Optimize gives up.
  road.erase(road.begin(), road.begin() + long(join) + 1);
}

void RoadPathHandler::LeaveEarlier(Path& road) {
  if (road.size() < 3) return road.clear();
  size_t kept = road.size();
  // Starts at the last point but one. Of five points, if the stretches from 3 and 2 are no longer
  // but that from 1 is, points 0 and 1 stay and the stretch begins at 2.
  for (size_t i = road.size() - 1; i-- > 0;) {
    Path stretch = Stretch(road[i], _target);
    if (SquaredLength(stretch) > SquaredLength(_roadToTarget)) break;
    _roadToTarget = std::move(stretch);
    kept = i;
  }
  road.resize(kept);
}

Path RoadPathHandler::Joined(const Path& road) const {
  Path whole = _playerToRoad;
  whole.insert(whole.end(), road.begin(), road.end());
  whole.insert(whole.end(), _roadToTarget.begin(), _roadToTarget.end());
  return whole;
}

}  // namespace map
