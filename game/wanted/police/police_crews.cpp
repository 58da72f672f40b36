// A driver who leaves his seat, by his own will or not, goes on as an officer on foot.

#include "game/npc/spawning/spawn_tasks.h"
#include "game/npc/units/human_actor_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/scene/water/water_level.h"
#include "game/state/modes/game_machine.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/wanted/police/police_pedestrian_controller.h"
#include "game/wanted/police/police_spawn_controller.h"
#include "game/wanted/police/police_unit_registry.h"
#include "game/wanted/wanted_runtime_state.h"

namespace wanted {

using engine::Ref;
using engine::Vec3;
using scene::WaterLevel;

void PoliceSpawnController::OnRiderLeftCar(const Rider& rider) {
  npc::SpawnTasks::Observe(OnRiderLeftCarAsync(this, rider));
}

std::optional<Vec3> PoliceSpawnController::FindExitPosition(npc::CarUnit& vehicle) const {
  const Vec3 door = vehicle.EnterableVehicle()->GetExitPosition();
  const bool hasSunk = WaterLevel::IsKnown() && door.y < WaterLevel::Height();
  const float reach = hasSunk ? _settings.boats.shoreExitDistance : _settings.maxHumanSpawnDistanceError;
  Vec3 ground;
  return _world.paths.GetNearestPedestrianPosition(door, ground, reach) ? std::optional(ground)
                                                                        : std::nullopt;
}

engine::Task<> PoliceSpawnController::OnRiderLeftCarAsync(Self self, Rider rider) {
  rider->HideOnMap();
  npc::HumanActorUnit* actor = rider->Driver().Actor.Get();
  if (actor && actor->IsSpawned()) self->_world.actors.Release(actor);
  const Ref<npc::CarUnit> vehicle = rider->CarUnit();
  if (!vehicle || !vehicle->IsSpawned() || !vehicle->Transform()->IsActive())
    co_return;  // it is being taken away

  // Not built yet: PoliceBoat. A boat's driver goes overboard, dies in his seat or fights from the deck, and returns
  // to the wheel from there.
  const std::optional<Vec3> exit = self->FindExitPosition(*vehicle);
  if (!exit) {
    if (!self->_state.IsWanted) self->_gameMachine.Wanted();
    co_return;
  }
  const Ref pool(self->_world.officers);
  const engine::Quat facing = engine::Quat::LookRotation(vehicle->Rotation().Forward().Flat());
  npc::HumanBotUnit* unit = co_await pool->PoolAsync(rider->Driver().NpcSettings, *exit, facing);
  if (!IsOpen(self) || !vehicle || !vehicle->IsSpawned()) co_return pool->Release(unit);

  const bool isWanted = self->_state.IsWanted;
  auto officer = std::make_shared<npc::PolicePedestrian>(*unit);
  self->_units.AddPedestrian(officer, isWanted);
  self->_pedestrians.SetStartingSettings(officer);
  if (!isWanted) self->_gameMachine.Wanted();  // he has stopped a patrol
}

}  // namespace wanted
