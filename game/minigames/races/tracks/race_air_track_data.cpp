/*
 * Turns the nodes and rings of an air track into gates and arrows along its curve, and follows a
 * racer through those gates. LayOut projects the rings onto the spline in order, so gate distances
 * do not fall along the list. RaceAirProgress refers to this data and counts the gates passed,
 * testing each movement against the plane of its target gate.
 */
#include "game/minigames/races/tracks/race_air_track_data.h"

#include <fmt/format.h>

#include "engine/data/archive.h"
#include "game/minigames/races/ai/races_air_driver_config.h"

ENGINE_ASSET(minigames::RaceAirTrackData);

namespace minigames {

using engine::Vec3;

void RaceAirTrackData::Fields(engine::Archive& a) {
  RaceTrackData::Fields(a);
  a("nodes", nodes)("rings", rings)("GateRadius", GateRadius)("ArrowSize", ArrowSize)("ArrowSpacing",
                                                                                      ArrowSpacing);
  a("helicopterDriverConfigs", helicopterDriverConfigs)("planeDriverConfigs", planeDriverConfigs);
  // The gates and arrows are not archived. Code that changes the nodes or rings afterwards has to
  // call LayOut itself.
  if (a.IsReading()) LayOut();
}

void RaceAirTrackData::Check(const std::function<void(std::string)>& report) const {
  if (OpponentsCount() < 1) report("racerStarts: a race needs two");
  if (!(GateRadius > 0)) report("GateRadius must be above 0");
  if (nodes.size() < 2) return report("nodes: a curve needs two");
  if (rings.size() < 2) return report("rings: a start and a finish are needed");
  // GetGate(i - 1) is the marker made from ring i: with four rings these are the start,
  // checkpoints 0 and 1, and the finish.
  for (size_t i = 0; i < rings.size(); ++i) {
    if (Vec3::Distance(rings[i], GetGate(int(i) - 1).Pose.Position) > GateRadius)
      report(fmt::format("rings[{}] does not lie on the curve behind the ring before it", i));
  }
}

RaceAirTrackMarker RaceAirTrackData::MarkerAt(float progress, float radius) const {
  return {progress, _spline.GetDistance(progress), radius, _spline.GetPose(progress)};
}

void RaceAirTrackData::LayOut() {
  _spline = RaceAirSpline::Through(nodes);
  checkpoints.clear();
  directionArrows.clear();
  if (rings.size() < 2) return;

  Finish = Start = MarkerAt(_spline.Project(rings.front()), GateRadius);
  for (size_t i = 1; i < rings.size(); ++i) {
    // Finish serves as the running marker. Each later ring turns the former one into a checkpoint,
    // except the first, which is the start.
    const RaceAirTrackMarker from = Finish;
    if (i > 1) checkpoints.push_back(from);
    Finish = MarkerAt(_spline.Project(rings[i], from.Progress), GateRadius);
    // 200 m at a spacing of 70 rounds to 3 gaps, with arrows at about 67 and 133 m; 100 m rounds
    // to one gap and gets none.
    const int gaps = ArrowSpacing > 0 ? int(std::round((Finish.Distance - from.Distance) / ArrowSpacing)) : 0;
    for (int arrow = 1; arrow < gaps; ++arrow) {
      const float distance = engine::Lerp(from.Distance, Finish.Distance, float(arrow) / float(gaps));
      directionArrows.push_back(MarkerAt(_spline.GetProgress(distance), ArrowSize));
    }
  }
}

std::vector<const RacesAirDriverConfig*> RaceAirTrackData::GetDriverConfigs(
    core::UnitCategory category) const {
  if (category == core::UnitCategory::Plane) return {planeDriverConfigs.begin(), planeDriverConfigs.end()};
  if (category != core::UnitCategory::Helicopter) return {};
  return {helicopterDriverConfigs.begin(), helicopterDriverConfigs.end()};
}

// With checkpoints at 100 and 250 m, a distance of 100 gives 0, 101 gives 1 and 300 gives 2, which
// GetGate takes as the finish.
int RaceAirTrackData::GetGateIndexAt(float distance) const {
  return int(std::ranges::lower_bound(checkpoints, distance, {}, &RaceAirTrackMarker::Distance) -
             checkpoints.begin());
}

const RaceAirTrackMarker& RaceAirTrackData::GetGate(int index) const {
  return index < 0 ? Start : size_t(index) < checkpoints.size() ? checkpoints[size_t(index)] : Finish;
}

// Searching only between the two gates avoids a jump to another part of the curve that passes
// close by. After the finish both gates are the finish, and so is the result.
float RaceAirProgress::DistanceOf(Vec3 position) const {
  const RaceAirSpline& spline = _track.Spline();
  return spline.GetDistance(spline.Project(position, Previous().Progress, TargetGate().Progress));
}

std::optional<Vec3> RaceAirProgress::Crosses(const RaceAirTrackMarker& gate, Vec3 previous, Vec3 position) {
  const Vec3 normal = gate.Pose.Rotation.Forward();
  const float before = Vec3::Dot(normal, previous - gate.Pose.Position);
  const float now = Vec3::Dot(normal, position - gate.Pose.Position);
  // Counts a move from behind or on the plane to in front of it; flying back through does not
  // count. From -6 to 2 m the crossing lies at 0.75 of the move.
  if (before > 0 || now <= 0 || now - before < 1e-6f) return std::nullopt;
  const Vec3 crossing = Vec3::Lerp(previous, position, -before / (now - before));
  // Changes only when the plane is crossed. After a miss the gate remains the target.
  _hasMissedCheckpoint = Vec3::Distance(crossing, gate.Pose.Position) > gate.Radius + _radiusMargin;
  return _hasMissedCheckpoint ? std::nullopt : std::optional(crossing);
}

bool RaceAirProgress::TryPass(Vec3 previous, Vec3 position) {
  const int before = _gateIndex;
  for (; !IsFinished(); ++_gateIndex) {
    const std::optional<Vec3> crossing = Crosses(TargetGate(), previous, position);
    if (!crossing) break;
    // The next gate must be crossed on the rest of the move, so one long step can pass several
    // gates but not out of order.
    previous = *crossing;
  }
  return _gateIndex > before;
}

}  // namespace minigames
