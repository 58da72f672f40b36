/*
 * Makes the route of a track and keeps its task under the track's address, so that callers who ask
 * during a search share it. An air track is cut from its spline gate by gate. A car track is
 * searched leg by leg, and the ends of each leg are trimmed before the legs become a route.
 * Disposing cancels the token that the searches watch, and a build that is waiting then ends as
 * null.
 */
#include "game/minigames/races/tracks/race_route_builder.h"

#include <algorithm>

#include "game/minigames/races/tracks/race_air_track_data.h"

namespace minigames {

using engine::Vec3;
using Path = RaceRoute::Path;

namespace {

constexpr float kSamePoint = 0.01f, kOntoTheMesh = 0.5f;  // metres

void TrimStart(Path& points) {
  if (points.size() < 2) return;
  const Vec3 start = points[0];
  // A step from the gate onto the mesh says nothing about where the path sets out.
  const auto away = std::find_if(points.begin() + 1, points.end() - 1,
                                 [&](Vec3 point) { return Vec3::Distance(point, start) > kOntoTheMesh; });
  // The search for a point further off stops at the last point, so there is one to read even if
  // the whole path stays close to the gate.
  const Vec3 firstDirection = *away - start;
  size_t cut = 0;
  Vec3 returned;
  float walked = 0;
  for (size_t i = 1; i < points.size() && walked <= RaceRouteBuilder::EndpointSearchDistance; ++i) {
    const Vec3 stretch = points[i] - points[i - 1];
    const float length = stretch.Length();
    if (length <= 0.0001f) continue;
    const float share = engine::Clamp01(Vec3::Dot(start - points[i - 1], stretch) / (length * length));
    const Vec3 nearest = points[i - 1] + stretch * share;
    // Points at 0, -6 and 30 on a line: the path sets out backwards, turns, and is at the start
    // again after 6 + 6 = 12 metres, within the 20 allowed, so the cut is 2 and the point at -6
    // goes. A later return within reach replaces an earlier one.
    if (i >= 2 && Vec3::Dot(firstDirection, stretch) < 0 &&
        walked + length * share <= RaceRouteBuilder::EndpointSearchDistance &&
        Vec3::Distance(nearest, start) <= RaceRouteBuilder::EndpointTolerance) {
      cut = i, returned = nearest;
    }
    walked += length;
  }
  if (cut == 0) return;
  points.erase(points.begin() + 1, points.begin() + long(cut));
  // The gate itself stays first. The place of return follows it unless the two coincide.
  if (Vec3::Distance(returned, start) > kSamePoint) points.insert(points.begin() + 1, returned);
}

// The start, then the checkpoints and finish of each lap: two laps of three checkpoints give nine
// positions and so eight legs. Needs at least one lap.
Path GatePositions(const RaceCarTrackData& track) {
  Path gates{track.laps.front().Start.Position};
  for (const RaceTrackLapData& lap : track.laps) {
    for (const RaceTrackPose& checkpoint : lap.checkpoints) gates.push_back(checkpoint.Position);
    gates.push_back(lap.Finish.Position);
  }
  return gates;
}

engine::Task<Path> BuildSectionAsync(map::NavigationPathBuilder* builder, Vec3 origin, Vec3 destination,
                                     bool roads, engine::CancellationToken token) {
  engine::TaskSource<Path> search;
  // A cancelled search may not call back, so this ends the wait itself with an empty path.
  const int registration = token.Register([builder, search]() mutable {
    builder->Cancel();
    search.TryFinish(Path());
  });
  if (!token.IsCancelled())
    builder->Build(
        origin, destination, true, roads, [search](Path path) mutable { search.TryFinish(std::move(path)); },
        roads);
  Path path = co_await search.Task();
  // The callback points to a builder that belongs to the caller, and must not outlast this search.
  token.Unregister(registration);
  co_return path;
}

}  // namespace

RaceRouteRef RaceAirRouteBuilder::Build(const RaceAirTrackData& track) {
  if (track.nodes.size() < 2) return nullptr;
  std::vector<Path> legs;
  // Runs from gate -1 up to the number of checkpoints, so three checkpoints give four legs.
  for (int gate = 0; gate <= int(track.checkpoints.size()); ++gate)
    legs.push_back(track.Spline().GetPath(track.GetGate(gate - 1).Progress, track.GetGate(gate).Progress));
  return std::make_shared<const RaceRoute>(track, std::move(legs));
}

engine::Task<RaceRouteRef> RaceRouteBuilder::BuildAsync(const RaceTrackData& track) {
  if (_lifetime.IsCancelled()) return engine::Task<RaceRouteRef>::Done(nullptr);
  engine::Task<RaceRouteRef>& build = _routes[&track];
  // A running search is handed out again; one that succeeded with null is replaced by a new one.
  if (build.IsEmpty() || (build.IsSucceeded() && !build.Result())) build = BuildRouteAsync(&track);
  return build;
}

void RaceRouteBuilder::Dispose() {
  _lifetime.Cancel();
  _routes.clear();
}

engine::Task<RaceRouteRef> RaceRouteBuilder::BuildRouteAsync(const RaceTrackData* track) {
  if (auto* airTrack = dynamic_cast<const RaceAirTrackData*>(track))
    co_return RaceAirRouteBuilder::Build(*airTrack);
  auto* carTrack = dynamic_cast<const RaceCarTrackData*>(track);
  if (!carTrack || carTrack->laps.empty()) co_return nullptr;

  const engine::CancellationToken token = _lifetime.Token();
  const Path gates = GatePositions(*carTrack);
  map::NavigationPathProcessingSettings asFound{0, 0, 0, 0, 0, 0, 0, 0, 0};
  map::NavigationPathBuilder builder(_paths, asFound, _groundHeight);
  std::vector<Path> legs;
  for (size_t i = 1; i < gates.size(); ++i) {
    Path leg{gates[i - 1], gates[i]};
    // Gates at the same spot keep their two points as a leg without a search, so the sections
    // still match the gates by number.
    if (Vec3::Distance(leg[0], leg[1]) >= kSamePoint) {
      leg = co_await BuildSectionAsync(&builder, gates[i - 1], gates[i], true, token);
      // The second try does without the roads.
      if (leg.size() < 2) leg = co_await BuildSectionAsync(&builder, gates[i - 1], gates[i], false, token);
    }
    // One leg that cannot be found voids the whole route.
    if (token.IsCancelled() || leg.size() < 2) co_return nullptr;
    legs.push_back(RemoveEndpointDetours(std::move(leg)));
  }
  co_return std::make_shared<const RaceRoute>(*track, std::move(legs));
}

// Trimming works on the front, so the path is turned round for its other end; the second turn
// restores the order.
Path RaceRouteBuilder::RemoveEndpointDetours(Path path) {
  for (int end = 0; end < 2; ++end) {
    TrimStart(path);
    std::ranges::reverse(path);
  }
  return path;
}

}  // namespace minigames
