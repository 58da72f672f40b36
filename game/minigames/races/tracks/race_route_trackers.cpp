/*
 * Follows a racer along the route from one position update to the next. Progress projects him onto
 * the section picked by the number of gates passed, the route tracker runs a countdown while he is
 * outside the corridor, and the checkpoint tracker combines that progress with his own movement to
 * decide that a gate is missed.
 */
#include "game/minigames/races/tracks/race_route_trackers.h"

namespace minigames {

using engine::Vec3;

const RaceRoute::Section& RaceRouteProgress::Section() const {
  // Once the last gate is passed, the last section stays in use.
  return _route.Sections[std::min(size_t(_progress.PassedGates()), _route.Sections.size() - 1)];
}

void RaceRouteProgress::Reset(Vec3 position) {
  const float window = Vec3::Distance(position, Section().GetPosition(0)) + ProjectionMargin;
  Reset(position, Section().Project(position, 0, window, 0));
}

void RaceRouteProgress::Reset(Vec3 position, float distance) {
  _projectionAnchor = position;
  _sectionIndex = _progress.PassedGates();
  _distance = std::clamp(distance, 0.0f, Section().Length());
}

void RaceRouteProgress::UpdatePosition(Vec3 position) {
  // A distance along the former section means nothing on the new one.
  if (_sectionIndex != _progress.PassedGates()) return Reset(position);
  // After 3 metres from the anchor the window reaches 11 metres either way.
  const float window = 2 * Vec3::Distance(position, _projectionAnchor) + ProjectionMargin;
  const float distance = Section().Project(position, _distance - window, _distance + window, _distance);
  // While the distance stands still the anchor stays too, so the window widens as he moves away
  // from it.
  if (std::fabs(distance - _distance) > 1e-6f * std::max(distance, _distance)) Reset(position, distance);
}

void RaceRouteTracker::UpdatePosition(Vec3 position, float deltaTime) {
  if (_route.IsInsideCorridor(position, _limits.CorridorHalfWidth, _useAltitude)) return Reset();
  _isOutside = true;
  _remainingTime = std::max(_remainingTime - std::max(deltaTime, 0.0f), 0.0f);
}

void RaceCheckpointTracker::UpdatePosition(Vec3 position) {
  if (_progress.IsFinished() || _isMissed) return;
  const Vec3 fromGate = (position - _progress.Target().Position).Flat();
  const Vec3 moved = (position - std::exchange(_previousPosition, position)).Flat();
  _isMissed = _route && _route->RemainingDistance() <= 0 &&
              Vec3::Dot(fromGate, _route->Section().ApproachDirection()) > 0;
  if (_isMissed || moved.SqrLength() <= 0.0001f) return;

  const float reach = _missedDistance * _missedDistance;
  const Vec3 before = fromGate - moved;
  // The nearest point of the whole step counts, so a fast racer who goes from 8 metres before the
  // gate to 8 behind it has still come near.
  const Vec3 nearest = before + moved * engine::Clamp01(-Vec3::Dot(moved, before) / moved.SqrLength());
  _approached = _approached || nearest.SqrLength() <= reach;
  _isMissed = _approached && fromGate.SqrLength() >= reach && Vec3::Dot(fromGate, moved) > 0;
}

}  // namespace minigames
