#pragma once
// Puts vehicles into the world for the player: one that he calls drops at a kerb near him, and other features
// name the place themselves. All of them go back to the pool once they have been out of his sight for long enough.

#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "engine/math/vec.h"
#include "game/core/base/forward.h"
#include "game/core/time/worker.h"
#include "game/minigames/races/race_interaction_gate.h"

namespace npc {
class CarUnit;
class PathHandler;
class PlayerVehicle;
template <class T>
class UnitManager;
}  // namespace npc
namespace player {
class PlayerHandler;
}

namespace vehicles {

class ManualSpawnerManagerData;

class ManualSpawnerController : public engine::Tracked {
 public:
  using Vehicles = std::vector<std::shared_ptr<npc::PlayerVehicle>>;
  static constexpr float MaxSpawnOnRoadDistance = 40;  // metres

  ManualSpawnerController(core::ICoroutineHandler& coroutines, const ManualSpawnerManagerData& data);
  void Init(state::EventMachine& eventMachine, player::PlayerHandler& playerHandler,
            npc::PathHandler& pathHandler, npc::UnitManager<npc::CarUnit>& carsManager);
  void Starting() { _releaseWorker.Start(); }

  engine::Event<npc::CarUnit&> OnVehicleSpawnedEvent;
  engine::Ref<minigames::RaceInteractionGate> RaceInteractions;  // no call is answered at a race meeting

  // Null, and the player is told, when there is no place for it.
  engine::Task<npc::CarUnit*> TrySpawnVehicle(core::UnitSettings* settings);
  engine::Task<npc::CarUnit*> SpawnVehicle(core::UnitSettings* settings, engine::Vec3 position,
                                           engine::Quat rotation,
                                           engine::CancellationToken cancellation = {});
  bool CanSpawnVehicle(const core::UnitSettings* settings) const;
  bool IsSpawning(const core::UnitSettings* settings) const;
  void ReleaseVehicle(npc::CarUnit* unit);
  const Vehicles& SpawnedVehicles() const { return _vehicles; }

  // Counted. Only calls are held up, not SpawnVehicle.
  void BlockSpawn() { ++_spawnBlocks; }
  void UnblockSpawn() { _spawnBlocks = std::max(_spawnBlocks - 1, 0); }
  bool IsSpawnBlocked() const { return _spawnBlocks > 0; }

 private:
  // Marks a kind of vehicle as on its way for as long as it lives.
  class SpawnRequest {
   public:
    SpawnRequest(ManualSpawnerController& spawner, const core::UnitSettings* settings);
    SpawnRequest(const SpawnRequest&) = delete;
    SpawnRequest& operator=(const SpawnRequest&) = delete;
    ~SpawnRequest();

   private:
    engine::Ref<ManualSpawnerController> _spawner;
    const core::UnitSettings* _settings;
  };

  std::optional<engine::Pose> GetAim() const;  // ahead of the camera, looking its way
  std::optional<engine::Pose> FindPlaceFor(const core::UnitSettings* settings) const;
  std::optional<engine::Pose> GetVehicleSpawnPose(const core::UnitSettings& settings) const;
  std::optional<engine::Pose> FindKerb(bool isPlane) const;
  engine::Vec3 FindRoomNear(const engine::Pose& place) const;
  std::optional<engine::Pose> GetBoatSpawnPose(const core::UnitSettings* settings) const;
  std::optional<engine::Pose> TryFindBoatRoom(const engine::Bounds& hull) const;
  engine::Task<npc::CarUnit*> TrySpawnBoat(core::UnitSettings* settings, engine::Pose pose);
  void TellThereIsNoPlace();
  void RegisterSpawnedVehicle(npc::CarUnit& unit);
  void Forget(npc::CarUnit& unit);
  engine::Routine ReleaseWorker();

  const ManualSpawnerManagerData& _data;
  state::EventMachine* _eventMachine = nullptr;
  player::PlayerHandler* _playerHandler = nullptr;
  npc::PathHandler* _pathHandler = nullptr;
  npc::UnitManager<npc::CarUnit>* _carsManager = nullptr;
  std::vector<const core::UnitSettings*> _pending;
  std::map<const core::UnitSettings*, engine::Bounds>
      _boatHulls;  // of the kinds that have been called before
  Vehicles _vehicles;
  core::Worker _releaseWorker;
  int _spawnBlocks = 0;
};

}  // namespace vehicles
