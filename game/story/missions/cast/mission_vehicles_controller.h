#pragma once
// The cars that missions put into the world, to be stolen or blown up. They are kept by their mission's id, and go
// back to the pool once it has given them up and they are unseen.

#include <map>

#include "game/core/screens/subscriptions.h"
#include "game/core/time/coroutine_handler.h"
#include "game/npc/roles/scripted/mission_roles.h"
#include "game/npc/spawning/releaser.h"
#include "game/story/missions/cast/mission_stage.h"
#include "game/world/city/pieces/city_solids.h"

namespace story {

class MissionVehiclesController : public engine::Tracked {
 public:
  using Vehicle = std::shared_ptr<npc::MissionVehicle>;

  MissionVehiclesController(const MissionStage& stage, core::ICoroutineHandler& coroutines,
                            npc::UnitManager<npc::CarUnit>& vehicleManager, world::CitySolids* solids);
  void AddListeners() { _listening.Add(_stage.updateLoop, this, &MissionVehiclesController::ReleaseUnseen); }
  void RemoveListeners() { _listening.Clear(); }

  // Null when the mission was cancelled meanwhile.
  engine::Task<Vehicle> SpawnEntity(std::string missionId, const VehicleSpawnSettings& settings) {
    return Spawn(this, std::move(missionId), settings);
  }
  // Where it stood at first, or behind that when another car has taken the place.
  void PutBack(npc::MissionVehicle& vehicle, const VehicleSpawnSettings& settings);
  void CancelEntities(const std::string& missionId);
  // At once when the mission has no cars.
  void DoActionWhenMissionEntitiesReleased(const std::string& missionId, std::function<void()> action);
  void SetExplosionIcon(npc::MissionVehicle& vehicle) { SetIcon(vehicle, MissionIconType::Explosion); }
  void SetExclamationIcon(npc::MissionVehicle& vehicle) { SetIcon(vehicle, MissionIconType::Exclamation); }
  bool IsParked(const npc::MissionVehicle& vehicle, engine::Vec3 place) const;
  std::vector<Vehicle> GetVehicles() const;  // of all missions, until they are back in the pool

 private:
  struct Fleet {
    npc::RoleList<npc::MissionVehicle> vehicles;
    std::vector<world::SolidsHold> ground;  // under their places, however far the player is
  };

  static engine::Task<Vehicle> Spawn(engine::Ref<MissionVehiclesController> self, std::string missionId,
                                     VehicleSpawnSettings settings);
  engine::Routine DoWhenReleased(std::string missionId, std::function<void()> action);
  void SetIcon(npc::MissionVehicle& vehicle, MissionIconType type);
  void ClearPlace(const std::string& missionId, engine::Vec3 place);
  void ReleaseUnseen();
  void Release(npc::MissionVehicle& vehicle);
  void LeaveEvents(npc::MissionVehicle& vehicle);

  const MissionStage& _stage;
  core::ICoroutineHandler& _coroutines;
  npc::UnitManager<npc::CarUnit>& _vehicleManager;
  engine::Ref<world::CitySolids> _solids;
  npc::Releaser<npc::MissionVehicle> _releaser;
  std::map<std::string, Fleet> _entities;
  std::map<std::string, int> _spawnVersions;  // one more with each cancel
  core::Subscriptions _listening;
};

}  // namespace story
