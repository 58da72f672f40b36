/*
 * Finds ways through the city for walkers and cars, on the navigation mesh and on the graph of
 * roads and pavements. Mesh calls answer at once: both ends are snapped to the mesh by a filter
 * for the kind of traveller, then the path is made. Graph calls go through Search, which waits for
 * the city and hands the result to a callback. ProcessRoadPath works on a finished graph path,
 * shifting it from the middle of the road to a lane and rounding its corners. Init must run first,
 * since it fills the filters.
 */
#include "game/npc/traffic/path_handler.h"

#include <algorithm>

#include "engine/base/rng.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/core/base/easing.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/npc/traffic/path_settings.h"
#include "game/scene/objects/scene_object.h"
#include "game/world/city/city.h"
#include "game/world/city/pieces/city_view.h"

namespace npc {

using engine::PathState;
using engine::TheNavigation;
using engine::Vec3;
using Path = PathHandler::Path;

namespace {

// Degrees by which a path turns at a point.
constexpr float kStraight = 0.1f, kRoundedFrom = 70, kCornerFrom = 80;
constexpr float kTurnOnTheMap =
    20;  // m: of ways of about the same length he is shown the one with the fewest turns

// Moves each point to the right of the way it is driven, so the same road gives opposite lanes in
// its two directions. Fewer than two points have no direction and give an empty path.
Path ShiftOntoLane(std::span<const Vec3> middle, const WaypointSettings& lane) {
  Path points;
  Vec3 right;
  for (size_t i = 0; i + 1 < middle.size(); ++i) {
    Vec3 along = middle[i + 1] - middle[i];
    float extra = 0;
    if (i > 0 && Vec3::Angle(middle[i] - middle[i - 1], along) > kCornerFrom) {
      // At a sharp corner the direction from the point before to the point after is used, or the
      // lane would be off on one side of the bend. Turning from +z to +x with equal legs and a
      // half width of 2 m, the point moves by (1.41, 0, -1.41), to the inside.
      along = middle[i + 1] - middle[i - 1];
    } else if (i > 0 && lane.WaypointDeviationChance > 0 &&
               engine::TheRandom().Value() < lane.WaypointDeviationChance) {
      // Only inner points away from corners stray, and only outwards.
      extra = engine::TheRandom().Range(0.0f, lane.WaypointDeviation);
    }
    right = Vec3::Cross(Vec3::Up(), along).Normalized();
    points.push_back(middle[i] + right * (lane.SimpleRoadHalfWidth + extra));
  }
  // The last point has no way onward, so it takes the side of the last stretch.
  if (!points.empty()) points.push_back(middle.back() + right * lane.SimpleRoadHalfWidth);
  return points;
}

Path RoundCorners(const Path& lane) {
  if (lane.size() < 3) return lane;
  Path points{lane.front()};
  for (size_t i = 1; i + 1 < lane.size(); ++i) {
    float turn = Vec3::Angle(lane[i] - lane[i - 1], lane[i + 1] - lane[i]);
    // A turn of 90 degrees becomes a curve, one of 30 keeps its point, and one under 0.1 loses it,
    // as it lies on a straight line.
    if (turn >= kRoundedFrom) {
      Path curve = core::Cutmul::SmoothCorner(5, lane[i - 1], lane[i], lane[i + 1]);
      // Only points 1 to 3 of the curve are taken. Its ends are left out, because the lane's own
      // neighbouring points already stand there.
      points.insert(points.end(), curve.begin() + 1, curve.begin() + 4);
    } else if (turn >= kStraight) {
      points.push_back(lane[i]);
    }
  }
  points.push_back(lane.back());
  return points;
}

bool IsJunctionNode(const world::RoadGraph& graph, int node) {
  const std::vector<int>& next = graph.NeighboursOf(node);
  // Three or more neighbours make a junction, while a dead end is none. With exactly two, the bend
  // between them decides.
  if (next.size() != 2) return next.size() > 2;
  auto place = [&](int which) { return graph.nodes[size_t(which)].position; };
  return Vec3::Angle(place(node) - place(next[0]), place(next[1]) - place(node)) >
         kRoundedFrom;  // a street corner
}

}  // namespace

void PathHandler::Init() {
  // A negative answer becomes agent type 0.
  auto agentType = [](const char* name) { return std::max(TheNavigation().FindAgentType(name), 0); };
  // Must come before the next line, which copies its agent.
  _humanoidFilter = {agentType("Humanoid")};
  _humanoidGroundFilter = {_humanoidFilter.agent, GroundAreaMask()};
  _vehicleFilter = {agentType("Vehicle")};
}

// --- meshes ---

engine::AreaMask PathHandler::GroundAreaMask() {
  return ~TheNavigation().MaskOf({"Water", "Deck", "Avoided"});
}

// On failure `nearest` is set to the origin, so it may be used only after true. `position` is a
// copy, which lets SnapEnds pass one variable as both input and output.
bool PathHandler::Snap(const Filter& filter, Vec3 position, Vec3& nearest, float distance) {
  engine::NavHit hit;
  bool found = TheNavigation().FindNearest(position, distance, filter.agent, filter.areas, &hit);
  nearest = found ? hit.position : Vec3();
  return found;
}

bool PathHandler::SnapEnds(const Filter& filter, Vec3& position, Vec3& target, float distance) {
  return Snap(filter, position, position, distance) &&
         Snap(filter, target, target, distance * TargetErrorMultiplier);
}

bool PathHandler::IsReachable(const Filter& filter, Vec3 position, Vec3 target, Path& path, float error) {
  path.clear();
  // A partial path counts as well, so true does not mean that the path gets to the target.
  return SnapEnds(filter, position, target, error) &&
         TheNavigation().FindPath(position, target, filter.agent, filter.areas, path) != PathState::None;
}

// Joins several partial paths where one query does not get all the way. It may still end short of
// the target, and returns true for that too.
bool PathHandler::TryCreateLongPath(const Filter& filter, Vec3 position, Vec3 target, Path& path,
                                    float error) {
  path.clear();
  if (!SnapEnds(filter, position, target, error)) return false;
  Path piece;
  for (int i = 0; i < MaxLongPathSegments; ++i) {
    PathState state = TheNavigation().FindPath(position, target, filter.agent, filter.areas, piece);
    if (state == PathState::None || piece.empty()) break;
    // Each later piece begins where the last one ended, so its first point is skipped.
    path.insert(path.end(), piece.begin() + (path.empty() ? 0 : 1), piece.end());
    // A partial piece that hardly gets on means the way is blocked; asking again from there would
    // only repeat it.
    if (state != PathState::Partial || Vec3::Distance(position, piece.back()) < MinLongPathProgress) break;
    position = piece.back();
  }
  if (path.size() < 2) path.clear();
  return !path.empty();
}

bool PathHandler::GetNearestPedestrianPosition(Vec3 position, Vec3& nearest, float maxErrorDistance) const {
  return Snap(_humanoidFilter, position, nearest, maxErrorDistance);
}
bool PathHandler::GetNearestGroundPedestrianPosition(Vec3 position, Vec3& nearest,
                                                     float maxErrorDistance) const {
  return Snap(_humanoidGroundFilter, position, nearest, maxErrorDistance);
}
bool PathHandler::GetNearestVehiclePosition(Vec3 position, Vec3& nearest, float maxErrorDistance) const {
  return Snap(_vehicleFilter, position, nearest, maxErrorDistance);
}
bool PathHandler::IsReachableByPedestrian(Vec3 position, Vec3 target, Path& path,
                                          float maxErrorDistance) const {
  return IsReachable(_humanoidFilter, position, target, path, maxErrorDistance);
}
bool PathHandler::IsReachableByVehicle(Vec3 position, Vec3 target, Path& path, float maxErrorDistance) const {
  return IsReachable(_vehicleFilter, position, target, path, maxErrorDistance);
}
bool PathHandler::TryCreateLongPedestrianPath(Vec3 position, Vec3 target, Path& path,
                                              float maxErrorDistance) const {
  return TryCreateLongPath(_humanoidFilter, position, target, path, maxErrorDistance);
}
bool PathHandler::TryCreateLongGroundPedestrianPath(Vec3 position, Vec3 target, Path& path,
                                                    float maxErrorDistance) const {
  return TryCreateLongPath(_humanoidGroundFilter, position, target, path, maxErrorDistance);
}
bool PathHandler::TryCreateLongVehiclePath(Vec3 position, Vec3 target, Path& path,
                                           float maxErrorDistance) const {
  return TryCreateLongPath(_vehicleFilter, position, target, path, maxErrorDistance);
}

// Unlike the others it does not snap the ends first, so the caller must pass places on or near the
// mesh.
Path PathHandler::CreateNavMeshVehiclePath(Vec3 position, Vec3 target) const {
  Path path;
  PathState state =
      TheNavigation().FindPath(position, target, _vehicleFilter.agent, _vehicleFilter.areas, path);
  return state == PathState::None ? Path() : path;
}

// --- the graph ---

std::optional<Vec3> PathHandler::GetNearestNode(Vec3 position, bool road) const {
  int node = _city.Roads().Nearest(position, road);
  if (node < 0) return std::nullopt;
  return _city.Roads().nodes[size_t(node)].position;
}
std::optional<Vec3> PathHandler::GetNearestRoadNode(Vec3 position) const {
  return GetNearestNode(position, true);
}
std::optional<Vec3> PathHandler::GetNearestPavementNode(Vec3 position) const {
  return GetNearestNode(position, false);
}

// Gives places at the roadside with the direction to face there, two for each road node that
// qualifies.
std::vector<engine::Pose> PathHandler::GetKerbs(Vec3 position, float reach, float besideMiddle) const {
  constexpr float kOffTheMesh = 0.5f;  // m; on a narrower road it is farther
  const world::RoadGraph& graph = _city.Roads();
  std::vector<engine::Pose> kerbs;
  for (size_t i = 0; i < graph.nodes.size(); ++i) {
    const world::RoadGraph::Node& node = graph.nodes[i];
    if (!node.isRoad || (node.position - position).SqrLength() > reach * reach) continue;
    const std::vector<int>& next = graph.NeighboursOf(int(i));
    auto isJunction = [&](int which) { return IsJunctionNode(graph, which); };
    // The nodes next to a junction are left out too, which keeps the places clear of the corner.
    if (isJunction(int(i)) || std::ranges::any_of(next, isJunction)) continue;
    // Once for each direction of travel, always on its right. For a node with yaw 0 and 3 m beside
    // the middle these are x + 3 facing 0 degrees and x - 3 facing 180.
    for (float turn : {0.0f, 180.0f}) {
      const auto along = engine::Quat::Yaw(node.yaw + turn);
      Vec3 kerb = node.position + along.Right() * besideMiddle;
      // Snaps the place in passing; where there is no mesh for cars within half a metre it is
      // dropped.
      if (GetNearestVehiclePosition(kerb, kerb, kOffTheMesh)) kerbs.push_back({kerb, along});
    }
  }
  return kerbs;
}

void PathHandler::CreateRoadPath(Vec3 position, Vec3 target, OnPath onComplete, bool roadNodesOnly) {
  world::RoadRules rules;
  // A mask with one bit for each tag: either the road's bit alone, or every bit but the
  // pavement's.
  rules.tags = roadNodesOnly ? 1u << _settings.roadTagIndex : ~(1u << _settings.pavementTagIndex);
  if (!roadNodesOnly) rules.turn = kTurnOnTheMap;
  SpawnTasks::Observe(Search(position, target, rules, std::move(onComplete)));
}

bool PathHandler::IsJunction(Vec3 roadNode) const {
  // The place is matched to the nearest road node, so points of a finished path can be asked about
  // directly.
  return IsJunctionNode(_city.Roads(), _city.Roads().Nearest(roadNode, true));
}

Path PathHandler::Junctions() const {
  const world::RoadGraph& graph = _city.Roads();
  Path places;
  for (size_t i = 0; i < graph.nodes.size(); ++i) {
    if (graph.nodes[i].isRoad && IsJunctionNode(graph, int(i))) places.push_back(graph.nodes[i].position);
  }
  return places;
}

void PathHandler::CreateTrafficPath(Vec3 position, Vec3 heading, Vec3 target, OnPath onComplete) {
  world::RoadRules rules;
  rules.tags = 1u << _settings.roadTagIndex;
  rules.heading = heading;
  // A zero heading means that the car does not drive yet and may start in any direction.
  const bool isUnderWay = heading != Vec3();
  SpawnTasks::Observe(Search(position, target, rules, [=, this](Path road) {
    // If no way goes on in the present direction, it is tried once more with none. That second try
    // has a zero heading, so it cannot repeat itself.
    if (road.empty() && isUnderWay) return CreateTrafficPath(position, {}, target, onComplete);
    while (road.size() > 2 && (IsJunction(road.back()) || IsJunction(road[road.size() - 2]))) road.pop_back();
    // Both ends are cut back from junctions. For A B C D E with a junction at D the loop above
    // removes E and D and leaves A B C. The start is cut only for a car not yet under way, since a
    // moving one is already there. Two points always stay.
    while (road.size() > 2 && !isUnderWay && (IsJunction(road[0]) || IsJunction(road[1])))
      road.erase(road.begin());
    onComplete(std::move(road));
  }));
}

void PathHandler::CreatePavementPath(Vec3 position, Vec3 target, OnPath onComplete, bool isShown) {
  std::optional<Vec3> start = GetNearestPavementNode(position);
  // Without any pavement node the callback is not called at all.
  if (!start) return;
  world::RoadRules rules;
  // Roads stay open to walkers but cost extra, so a path keeps to the pavement and crosses where
  // going round would cost more.
  rules.penalties.at(size_t(_settings.roadTagIndex)) = PathSettings::DefaultPenalty;
  if (isShown) rules.turn = kTurnOnTheMap;
  SpawnTasks::Observe(Search(*start, target, rules, std::move(onComplete)));
}

engine::Task<> PathHandler::Search(Vec3 position, Vec3 target, const world::RoadRules& rules,
                                   OnPath onComplete) {
  engine::Ref self(this);
  Path path = co_await _city.FindRoadPath(position, target, rules);
  // If the handler has gone during the search the result is dropped. The callback of
  // CreateTrafficPath uses `this` and relies on that.
  if (self) onComplete(std::move(path));
}

Path PathHandler::ProcessRoadPath(std::span<const Vec3> waypoints, const WaypointSettings& lane) {
  // Shifted first, because the curves have to be drawn through the points of the lane and not of
  // the middle.
  return RoundCorners(ShiftOntoLane(waypoints, lane));
}

// Registers the handler with the scene. The city and the settings are passed in when it is made,
// and Init then looks up the agent types.
static const scene::SceneObject<PathHandler> row(
    "PathHandler",
    [](scene::GamePlayHandler&) -> std::unique_ptr<PathHandler> {
      auto* view = scene::GameObjects::GetSceneObject<world::CityView>();
      if (!view) return nullptr;  // a scene without a city
      auto& settings = engine::TheContent().Require<PathSettings>("settings/paths");
      return std::make_unique<PathHandler>(view->GetCity(), settings);
    },
    [](scene::GamePlayHandler&, PathHandler& self) { self.Init(); });

}  // namespace npc
