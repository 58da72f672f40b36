/*
 * Makes the garages of the city offer the vehicles that the saved game records for them. Init
 * gathers the garage groups, and UpdateGarages writes the recorded vehicle into the settings of
 * the matching group, at once after loading or from a coroutine some time after a save. The
 * spawner refreshes when the whole record has been worked through. Init has to run before a record
 * arrives, or no group is found for it.
 */
#include "game/vehicles/features/garage/garage_handler.h"

#include <algorithm>

#include "game/core/catalogues/catalogues.h"
#include "game/npc/spawning/groups/city_groups.h"
#include "game/npc/spawning/groups/scene_spawners.h"
#include "game/npc/spawning/groups/spawn_group.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/saved_game/garage_data.h"
#include "game/vehicles/features/garage/garage_manager_data.h"

namespace vehicles {

void GarageHandler::Init(const npc::StaticSpawnerBindings& bindings) {
  for (auto& container : bindings.containers) {
    for (auto* group : container->GetBelow<npc::GarageSpawnGroup>(true)) {
      // A group without settings gets default ones, so that UpdateGarages has something to write
      // into.
      group->SetDynamicGroupSettings(group->GetSettings().value_or(npc::DynamicGroupSettings()));
      _garageGroups.emplace_back(group);
    }
  }
}

void GarageHandler::OnSaved(const state::GarageData& record) {
  // A newer save replaces the one that still waits, and the delay starts again.
  _coroutines.StopCoroutine(_delayedSave);
  _delayedSave = _coroutines.StartCoroutine(UpdateLater(this, record));
}

// The record is taken by value, since the caller's may have changed or gone when the wait ends.
engine::Routine GarageHandler::UpdateLater(engine::Ref<GarageHandler> self, state::GarageData record) {
  co_yield engine::Wait::Seconds(self->_data.saveUpdateDelay);
  if (self) self->UpdateGarages(record);
}

void GarageHandler::UpdateGarages(const state::GarageData& record) {
  if (record.garage.IsEmpty()) return;
  for (const auto& [garageId, vehicleId] : record.garage) {
    auto group = std::ranges::find(_garageGroups, garageId, [](auto& g) { return g->GetGarageId()->id; });
    core::UnitSettings* vehicle = _data.vehiclesDatabase->GetById(vehicleId);
    // An unknown garage or vehicle is passed over, and the other entries still count.
    if (group == _garageGroups.end() || !vehicle) continue;
    npc::DynamicGroupSettings& rules = *(*group)->GetDynamicSettings();
    rules.MaxCount = 1;
    rules.Variants = {vehicle};
  }
  _spawner.RefreshSettings();
}

std::vector<npc::CarUnit*> GarageHandler::GetSpawnedVehicles() const {
  std::vector<npc::CarUnit*> all;
  for (auto& group : _garageGroups)
    std::ranges::copy(_spawner.GetSpawnedUnits(*group), std::back_inserter(all));
  return all;
}

static const scene::SceneObject<GarageHandler> row(
    "GarageHandler",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<GarageHandler>(game, *game.Find<npc::GarageVehiclesStaticSpawner>(),
                                             *game.Data->garageManagerData);
    },
    [](scene::GamePlayHandler& game, GarageHandler& self) {
      self.Init(game.Bindings<npc::CityGroups>().Of(npc::SpawnerKind::Garages));
    });

}  // namespace vehicles
