#pragma once
// Keeps in each garage the kind of vehicle that the player has left there.

#include <vector>

#include "engine/async/routine.h"
#include "engine/base/object.h"
#include "game/core/base/forward.h"

namespace npc {
class CarUnit;
class GarageSpawnGroup;
class GarageVehiclesStaticSpawner;
struct StaticSpawnerBindings;
}  // namespace npc
namespace state {
struct GarageData;
}

namespace vehicles {

class GarageManagerData;

class GarageHandler : public engine::Tracked {
 public:
  GarageHandler(core::ICoroutineHandler& coroutines, npc::GarageVehiclesStaticSpawner& spawner,
                const GarageManagerData& data)
      : _coroutines(coroutines), _spawner(spawner), _data(data) {}
  void Init(const npc::StaticSpawnerBindings& bindings);

  // A while after the last save: he still sits in the one that he has brought.
  void OnSaved(const state::GarageData& record);
  void OnUpdateAfterLoading(const state::GarageData& record) { UpdateGarages(record); }  // at once

  std::vector<npc::CarUnit*> GetSpawnedVehicles() const;

 private:
  static engine::Routine UpdateLater(engine::Ref<GarageHandler> self, state::GarageData record);
  void UpdateGarages(const state::GarageData& record);

  core::ICoroutineHandler& _coroutines;
  npc::GarageVehiclesStaticSpawner& _spawner;
  const GarageManagerData& _data;
  std::vector<engine::Ref<npc::GarageSpawnGroup>> _garageGroups;
  engine::RoutineHandle _delayedSave;
};

}  // namespace vehicles
