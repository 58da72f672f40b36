/*
 * Places an aircraft by the time left and its end pose, so an uneven frame rate adds up to no
 * error. The constructor saves the body's settings and makes it kinematic; Release or Dispose puts
 * them back once. After that, or when the vehicle has been spawned anew, the calls do nothing.
 */
#include "game/minigames/races/session/race_air_launch.h"

#include "engine/scene/node.h"
#include "game/minigames/races/ai/races_air_driver_config.h"
#include "game/minigames/races/tracks/race_air_track_data.h"
#include "game/npc/units/car_unit.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace minigames {

using engine::Vec3;

std::vector<RaceTrackPose> RaceAirLaunch::GetEndPoses(const RaceAirTrackData& track,
                                                      const RacesAirDriverConfig& config) {
  const RaceTrackPose& gate = track.Start.Pose;
  const Vec3 forward = gate.Rotation.Forward();
  // Starts 300 and 340 m before the ring with a LaunchDistance of 200 give nearest 300 and a shift
  // of 100 m, so they end at 200 and 240 m.
  float nearest = INFINITY;
  for (const RaceTrackPose& start : track.racerStarts)
    nearest = std::min(nearest, Vec3::Dot(forward, gate.Position - start.Position));
  std::vector<RaceTrackPose> ends;
  for (const RaceTrackPose& start : track.racerStarts)
    ends.push_back({start.Position + forward * (nearest - config.LaunchDistance), gate.Rotation});
  return ends;
}

RaceAirLaunch::RaceAirLaunch(npc::CarUnit& owner, const RaceTrackPose& end, Vec3 velocity, float duration)
    : _owner(owner),
      _body(owner.Vehicle()->GetRigidBody()),
      _end(end),
      _velocity(velocity),
      _spawnVersion(owner.SpawnVersion()),
      _constraints(_body->Constraints()),
      _wasKinematic(_body->IsKinematic()) {
  _body->SetKinematic(true);
  _body->SetConstraints(engine::Freeze::None);
  UpdateCountdown(duration);
}

bool RaceAirLaunch::IsCurrent() const {
  return _owner && _owner->IsSpawned() && _owner->SpawnVersion() == _spawnVersion && _body &&
         _body->GetNode().IsActive();
}

void RaceAirLaunch::UpdateCountdown(float remainingSeconds) {
  if (_disposed || !IsCurrent()) return;
  _body->GetNode().SetPose(_end.Position - _velocity * std::max(remainingSeconds, 0.0f), _end.Rotation);
}

void RaceAirLaunch::Release() {
  if (_disposed || !IsCurrent()) return;
  // Must precede Dispose, after which UpdateCountdown no longer moves the body. The velocity comes
  // last, once the body is no longer held kinematic.
  UpdateCountdown(0);
  Dispose();
  if (_body->IsKinematic()) return;
  _body->SetVelocity(_velocity);
  _body->SetAngularVelocity({});
  _body->WakeUp();
}

void RaceAirLaunch::Dispose() {
  // A vehicle spawned anew has another user, whose body settings must stay.
  if (std::exchange(_disposed, true) || !IsCurrent()) return;
  _body->SetConstraints(_constraints);
  _body->SetKinematic(_wasKinematic);
}

}  // namespace minigames
