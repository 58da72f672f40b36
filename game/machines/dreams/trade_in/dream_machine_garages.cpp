/*
 * Remembers which garages hold the empty marker in the save record and keeps the spawner from
 * filling them. ClearAssignments writes the marker when a vehicle goes, ReadCleared picks up
 * markers from loaded data, and CanSpawn checks a spawn against both the set and the current
 * record. The set and the record work together: the set says which garages are restricted, the
 * record which vehicle may stand there.
 */
#include "game/machines/dreams/trade_in/dream_machine_garages.h"

#include "game/core/catalogues/catalogues.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/spawning/groups/spawn_group.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_object.h"
#include "game/state/saved_game/garage_data.h"
#include "game/state/saved_game/save_machine.h"

namespace machines {

DreamMachineGarages::DreamMachineGarages(state::Storage<state::GarageData>& storage) : _storage(storage) {
  _storage.OnLoadedEvent.Add(this, &DreamMachineGarages::ReadCleared);
  ReadCleared();
}
void DreamMachineGarages::Dispose() {
  _storage.OnLoadedEvent.Remove(this, &DreamMachineGarages::ReadCleared);
}

// A garage stays in the set even when the record names a vehicle again, so CanSpawn still holds it
// to that one vehicle. Only a garage gone from the record is dropped.
void DreamMachineGarages::ReadCleared() {
  const auto& garages = _storage.GetData().garage;
  std::erase_if(_cleared, [&](int id) { return !garages.Contains(id); });
  for (const auto& [garage, unit] : garages) {
    if (unit == EmptyVehicle) _cleared.insert(garage);
  }
}

bool DreamMachineGarages::CanSpawn(const npc::IGroup* group, const core::UnitSettings* unit) const {
  auto* garage = dynamic_cast<const npc::GarageSpawnGroup*>(group);
  const core::WorldId* place = garage ? garage->GetGarageId() : nullptr;
  if (!place || !_cleared.contains(place->id)) return true;
  const auto& garages = _storage.GetData().garage;
  if (!garages.Contains(place->id)) return true;
  const int parked = garages.Get(place->id);
  // With garage 3 cleared, a record of -1 refuses every unit. Once the record says 20, unit 20 may
  // spawn and others, or a null unit, may not.
  return parked != EmptyVehicle && unit && unit->id == parked;
}

void DreamMachineGarages::ClearAssignments(int unitId) {
  // The garages are collected first, as writing to the record while walking through it could upset
  // the loop.
  std::vector<int> held;
  for (const auto& [garage, unit] : _storage.GetData().garage) {
    if (unit == unitId) held.push_back(garage);
  }
  for (int garage : held) {
    _cleared.insert(garage);
    _storage.GetData().SetGarageVehicle(garage, EmptyVehicle);
  }
  if (!held.empty()) _storage.RequestFlush();
}

static const scene::SceneObject<DreamMachineGarages> row("DreamMachineGarages",
                                                         [](scene::GamePlayHandler& game) {
                                                           return std::make_unique<DreamMachineGarages>(
                                                               *game.SaveMachine->GarageStorage);
                                                         });

}  // namespace machines
