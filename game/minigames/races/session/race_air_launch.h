#pragma once
// Carries an aircraft up to the start on rails, so that all are let go at the same moment with the same speed.

#include "engine/physics/rigid_body.h"
#include "game/minigames/races/race_track_data.h"

namespace npc {
class CarUnit;
}  // namespace npc

namespace minigames {

class RaceAirTrackData;
class RacesAirDriverConfig;

class RaceAirLaunch {
 public:
  // Where each launch ends: the track's starts, moved so that the foremost lies LaunchDistance before the first ring.
  static std::vector<RaceTrackPose> GetEndPoses(const RaceAirTrackData& track,
                                                const RacesAirDriverConfig& config);

  RaceAirLaunch(npc::CarUnit& owner, const RaceTrackPose& end, engine::Vec3 velocity, float duration);
  RaceAirLaunch(const RaceAirLaunch&) = delete;
  RaceAirLaunch& operator=(const RaceAirLaunch&) = delete;
  ~RaceAirLaunch() { Dispose(); }

  void UpdateCountdown(float remainingSeconds);
  void Release();  // into free flight
  void Dispose();
  bool IsCurrent() const;  // not once its pool has handed it to somebody else

 private:
  engine::Ref<npc::CarUnit> _owner;
  engine::Ref<engine::RigidBody> _body;
  const RaceTrackPose _end;
  const engine::Vec3 _velocity;
  const int _spawnVersion;
  const engine::Freeze _constraints;
  const bool _wasKinematic;
  bool _disposed = false;
};

}  // namespace minigames
