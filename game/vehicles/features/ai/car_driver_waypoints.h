#pragma once
// Which point of its path a driver heads for.

#include "game/vehicles/physics/simulation/vehicle_simulation.h"

namespace vehicles {

// How far along the path it is until it has turned by how much.
struct TurnPrediction {
  float Distance = 0;  // m
  float Angle = 0;     // degrees
};

class CarDriverWaypoints {
 public:
  void SetWaypoints(TrafficPath positions, bool looped);  // null: none
  void SetSwitchingDistance(float metres) { _switchingDistance = metres; }
  void SetProgress(int index) { _index = engine::Clamp(index, 0, std::max(Count() - 1, 0)); }

  const std::vector<engine::Vec3>& Waypoints() const;
  int Index() const { return _index; }
  bool IsLooped() const { return _isLooped; }
  bool HasWaypoints() const { return Count() > 0; }
  bool HasNextWaypoint() const { return _index < Count() - 1 || _isLooped; }
  engine::Vec3 CurrentWaypoint() const { return Waypoints().at(size_t(_index)); }
  engine::Vec3 NextWaypoint() const { return Waypoints().at(size_t(_index) + 1); }  // it does not wrap
  engine::Vec3 LastWaypoint() const { return Waypoints().at(size_t(Count() - 1)); }

  void Update(engine::Vec3 follower);  // one point further when he is near enough
  // Adds up the turns ahead until they reach the cautious angle, the search distance or the end of the list.
  TurnPrediction GetTurnPrediction(engine::Vec3 follower, engine::Vec3 direction, float searchDistance,
                                   float cautiousAngle) const;

 private:
  int Count() const { return int(Waypoints().size()); }

  TrafficPath _waypoints;
  float _switchingDistance = 0;
  int _index = 0;
  bool _isLooped = false;
};

}  // namespace vehicles
