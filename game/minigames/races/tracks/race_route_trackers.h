#pragma once
// Watching a racer against the route: how far along he is, whether he has left it, whether he has missed a gate.

#include "game/minigames/races/race_progress.h"
#include "game/minigames/races/tracks/race_route.h"

namespace minigames {

// Where he is on the way to his next gate.
class RaceRouteProgress {
 public:
  static constexpr float ProjectionMargin = 5;  // metres

  RaceRouteProgress(const RaceRoute& route, const IRaceProgress& progress)
      : _route(route), _progress(progress) {}

  const RaceRoute::Section& Section() const;
  float Distance() const { return _distance; }
  float RemainingDistance() const { return std::max(Section().Length() - _distance, 0.0f); }

  void Reset(engine::Vec3 position);
  void Reset(engine::Vec3 position, float distance);
  // Looks only as far as he can have come, so that it doesn't jump where the road bends back.
  void UpdatePosition(engine::Vec3 position);

 private:
  const RaceRoute& _route;
  const IRaceProgress& _progress;
  engine::Vec3 _projectionAnchor;
  int _sectionIndex = -1;
  float _distance = 0;
};

struct RaceRouteLimits {
  float CorridorHalfWidth = 15;  // metres
  float ReturnTimeout = 10;      // seconds

  template <class A>
  void Fields(A& a) {
    a("CorridorHalfWidth", CorridorHalfWidth)("ReturnTimeout", ReturnTimeout);
  }
};

// Counts down while he is near no part of the route.
class RaceRouteTracker {
 public:
  RaceRouteTracker(const RaceRoute& route, const RaceRouteLimits& limits, bool useAltitude)
      : _route(route), _limits(limits), _useAltitude(useAltitude), _remainingTime(limits.ReturnTimeout) {}

  bool IsOutside() const { return _isOutside; }
  float RemainingTime() const { return _remainingTime; }
  bool HasExpired() const { return _isOutside && _remainingTime <= 0; }

  void Reset() { _isOutside = false, _remainingTime = _limits.ReturnTimeout; }
  void UpdatePosition(engine::Vec3 position, float deltaTime);

 private:
  const RaceRoute& _route;
  const RaceRouteLimits _limits;
  const bool _useAltitude;
  bool _isOutside = false;
  float _remainingTime;
};

// A gate is missed when he has come near and left it behind, or is beyond the end of its section.
class RaceCheckpointTracker {
 public:
  RaceCheckpointTracker(const IRaceProgress& progress, float missedDistance, const RaceRouteProgress* route)
      : _progress(progress), _missedDistance(missedDistance), _route(route) {}

  bool IsMissed() const { return _isMissed; }  // until the next Reset
  void Reset(engine::Vec3 position) { _previousPosition = position, _approached = _isMissed = false; }
  void UpdatePosition(engine::Vec3 position);

 private:
  const IRaceProgress& _progress;
  const float _missedDistance;
  const RaceRouteProgress* _route;
  engine::Vec3 _previousPosition;
  bool _approached = false, _isMissed = false;
};

}  // namespace minigames
