/*
 * Walks along a shared path and adds up the turns ahead. A null path and an empty one both count
 * as having no waypoints.
 */
#include "game/vehicles/features/ai/car_driver_waypoints.h"

namespace vehicles {

using engine::Vec3;

const std::vector<Vec3>& CarDriverWaypoints::Waypoints() const {
  // Handed out by reference, so the empty list has to outlive the call.
  static const std::vector<Vec3> none;
  return _waypoints ? *_waypoints : none;
}

void CarDriverWaypoints::SetWaypoints(TrafficPath positions, bool looped) {
  _waypoints = std::move(positions);
  _isLooped = looped;
  _index = 0;
}

void CarDriverWaypoints::Update(Vec3 follower) {
  // Without a loop the index stays at the last point; with one it wraps to 0.
  if (HasWaypoints() && HasNextWaypoint() &&
      Vec3::Distance(follower, CurrentWaypoint()) <= _switchingDistance) {
    _index = (_index + 1) % Count();
  }
}

TurnPrediction CarDriverWaypoints::GetTurnPrediction(Vec3 follower, Vec3 direction, float searchDistance,
                                                     float cautiousAngle) const {
  if (!HasWaypoints()) return {};
  const std::vector<Vec3>& points = Waypoints();
  Vec3 leg = CurrentWaypoint() - follower;
  // The heading counts too: 10 degrees off the first leg and then a bend of 30 make 40.
  TurnPrediction turn{leg.Length(), Vec3::Angle(direction.Normalized(), leg.Normalized())};
  for (size_t i = size_t(_index);
       turn.Angle < cautiousAngle && turn.Distance < searchDistance && i + 1 < points.size(); ++i) {
    Vec3 next = points[i + 1] - points[i];
    turn.Angle += Vec3::Angle(leg.Normalized(), next.Normalized());
    turn.Distance += next.Length();
    leg = next;
  }
  return turn;
}

}  // namespace vehicles
