#pragma once
// Makes room for the racers: no traffic appears on the grid while this holds it, and what stands there is cleared away
// or named as the reason why the race cannot start.

#include <span>

#include "engine/base/object.h"
#include "game/minigames/races/race_track_data.h"
#include "game/npc/spawning/spawn_area_reservations.h"

namespace npc {
class CarUnit;
class IUnit;
class SpawnManager;
}  // namespace npc

namespace minigames {

struct RaceStartingGridSettings {
  float Clearance = 0.25f;  // metres round each vehicle

  template <class A>
  void Fields(A& a) {
    a("Clearance", Clearance);
  }
};

class RaceStartingGrid : public engine::Tracked {
 public:
  using ReleaseObstacles = std::function<void(std::span<const core::SpawnVolume>)>;

  // `spawnOffset`: metres above its slot at which a vehicle is put. It moves by `preparationTravel` before the start.
  RaceStartingGrid(std::span<const RaceTrackPose> starts, const RaceStartingGridSettings& settings,
                   npc::SpawnManager& spawns, ReleaseObstacles releaseObstacles, float spawnOffset,
                   engine::Vec3 preparationTravel = {})
      : _starts(starts),
        _settings(settings),
        _spawns(spawns),
        _releaseObstacles(std::move(releaseObstacles)),
        _spawnOffset(spawnOffset),
        _preparationTravel(preparationTravel) {}

  // One model for each slot. The player's race car, if it is there already, and what moves with him now are in nobody's way.
  engine::Task<bool> PrepareAsync(std::vector<core::UnitSettings*> models, engine::Ref<engine::Node> existing,
                                  engine::Ref<engine::Node> current, engine::CancellationToken token);
  const std::string& FailureReason() const { return _failureReason; }
  void Dispose();

 private:
  using IsOwn = std::function<bool(const engine::Node*)>;
  std::string Clear(const IsOwn& isOwn);  // answers what is still in the way
  bool IsOnGrid(const npc::IUnit& unit) const;

  const std::span<const RaceTrackPose> _starts;
  const RaceStartingGridSettings& _settings;
  npc::SpawnManager& _spawns;
  const ReleaseObstacles _releaseObstacles;
  const float _spawnOffset;
  const engine::Vec3 _preparationTravel;
  std::vector<core::SpawnVolume> _spawnVolumes,
      _volumes;  // the vehicles' boxes, and the same down to the ground
  npc::SpawnAreaReservations::Reservation _reservation;
  std::string _failureReason;
  bool _disposed = false;
};

}  // namespace minigames
