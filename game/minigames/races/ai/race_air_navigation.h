#pragma once
// Where an opponent in the air aims: a little ahead on the curve, weaving in his own way, and through each ring.

#include "game/minigames/races/ai/races_air_driver_config.h"
#include "game/minigames/races/tracks/race_air_track_data.h"

namespace engine {
class RigidBody;
}  // namespace engine

namespace minigames {

class RaceAirNavigation {
 public:
  RaceAirNavigation(const RaceAirTrackData& track, const RacesAirDriverConfig& config,
                    const engine::RigidBody& body, const RaceAirProgress& progress, int seed);

  void Reset();                                 // after he was moved
  float Distance() const { return _distance; }  // metres along the curve
  float LookAhead() const;                      // metres
  engine::Vec3 DirectionAhead(float metres) const;

  engine::Vec3 GetTarget(engine::Vec3 previousPosition);  // once a frame
  // The nearest point of the corridor, which narrows to nothing at each ring.
  engine::Vec3 ConstrainTarget(engine::Vec3 point) const;
  float ProjectAhead(engine::Vec3 point) const;  // the progress of a point that he might aim at

 private:
  void FollowOnCurve(engine::Vec3 previousPosition);
  engine::Vec3 GetDeviation(const RaceTrackPose& pose, float distance) const;
  float GetCorridorScale(float distance) const;
  float BeyondGate(engine::Vec3 point) const;  // metres; below 0 before it
  bool LeadsThroughGate(engine::Vec3 point) const;
  engine::Vec3 LineUp() const;
  float AimRadius() const { return _progress.TargetGate().Radius * _config.Route.GateAimRadius; }

  const RaceAirTrackData& _track;
  const RacesAirDriverConfig& _config;
  const RaceAirSpline& _spline;
  const engine::RigidBody& _body;
  const RaceAirProgress& _progress;
  const float _phase;  // radians, of his weave
  float _distance = 0;
};

}  // namespace minigames
