#pragma once
// Puts the better vehicle of a job in place of the old one: at the job's ranks, and under the player.

#include "engine/async/task.h"
#include "engine/base/object.h"
#include "game/core/base/forward.h"

namespace npc {
class CarUnit;
class VehiclesStaticSpawner;
template <class T>
class UnitManager;
}  // namespace npc
namespace vehicles {
class ManualSpawnerController;
}

namespace minigames {

class VehicleJobState;
struct MiniGameLevelReward;

class JobVehicleSwap : public engine::Tracked {
 public:
  struct Links {
    state::PlayerMachine& playerMachine;
    npc::VehiclesStaticSpawner& ranks;
    vehicles::ManualSpawnerController& spawner;
    npc::UnitManager<npc::CarUnit>& cars;
  };
  explicit JobVehicleSwap(Links links) : _links(links) {}

  // `job` may be null, or not at work: then only the ranks change.
  engine::Task<> Swap(VehicleJobState* job, const MiniGameLevelReward& reward);

 private:
  npc::CarUnit* UnitOf(const VehicleJobState* job) const;
  void ReleaseLastSpawned();

  const Links _links;
  engine::Ref<npc::CarUnit> _lastSpawnedVehicle;
  int _lastSpawnedVersion = 0;
};

}  // namespace minigames
