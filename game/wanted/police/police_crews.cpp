// A driver who leaves his seat, by his own will or not, goes on as an officer on foot, in the water or on the deck of
// his boat. From a deck he may return to the wheel.

#include "game/core/catalogues/catalogues.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/npc/units/human_actor_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/water/water_level.h"
#include "game/state/modes/game_machine.h"
#include "game/vehicles/features/ai/driver_brain.h"
#include "game/vehicles/features/driving/driver_settings.h"
#include "game/vehicles/physics/boats/boat_controller.h"
#include "game/vehicles/physics/boats/boat_driver_hitbox.h"
#include "game/vehicles/physics/boats/boat_ejection.h"
#include "game/vehicles/physics/boats/police_boat.h"
#include "game/wanted/police/police_drivers.h"
#include "game/wanted/police/police_pedestrian_controller.h"
#include "game/wanted/police/police_rider_controller.h"
#include "game/wanted/police/police_spawn_controller.h"
#include "game/wanted/police/police_unit_registry.h"
#include "game/wanted/wanted_runtime_state.h"

namespace wanted {

using engine::Node;
using engine::Ref;
using engine::Task;
using engine::Vec3;
using npc::CarUnit;
using npc::HumanBotUnit;
using scene::WaterLevel;
using vehicles::BoatEjection;
using vehicles::PoliceBoat;

struct PoliceSpawnController::CrewExit {
  enum class Way { Door, Shot, Overboard, Deck };
  Way way = Way::Door;
  Vec3 position, facing;
  Ref<Node> killer{};      // of one who was shot
  Ref<PoliceBoat> deck{};  // has been opened for him
};

void PoliceSpawnController::OnRiderLeftCar(const Rider& rider) {
  npc::SpawnTasks::Observe(OnRiderLeftCarAsync(this, rider));
}

auto PoliceSpawnController::FindExit(CarUnit& vehicle, Vec3 seat) const -> std::optional<CrewExit> {
  if (vehicle.Template()->unitCategory == core::UnitCategory::Boat) return FindExitFromBoat(vehicle, seat);
  const Vec3 door = vehicle.EnterableVehicle()->GetExitPosition();
  const bool hasSunk = WaterLevel::IsKnown() && door.y < WaterLevel::Height();
  const float reach = hasSunk ? _settings.boats.shoreExitDistance : _settings.maxHumanSpawnDistanceError;
  Vec3 ground;
  if (!_world.paths.GetNearestPedestrianPosition(door, ground, reach)) return std::nullopt;
  return CrewExit{CrewExit::Way::Door, ground, vehicle.Rotation().Forward()};
}

auto PoliceSpawnController::FindExitFromBoat(CarUnit& vehicle, Vec3 seat) const -> std::optional<CrewExit> {
  const Node& hull = *vehicle.Transform();
  if (Node* killer = nullptr; vehicles::BoatDriverHitbox::WasDriverKilled(&hull, killer)) {
    return CrewExit{CrewExit::Way::Shot, seat, hull.Forward(), killer};
  }
  if (BoatEjection::IsTakenOver(vehicle.EnterableVehicle())) {
    Vec3 side;
    const Vec3 position = BoatEjection::GetOverboardPose(hull, seat, side).position;
    return CrewExit{CrewExit::Way::Overboard, position, side};
  }
  auto* boat = hull.GetComponent<PoliceBoat>();
  if (Vec3 spot; boat && boat->TryOpenDeck(spot)) {
    const Vec3 toPlayer = (_world.PlayerPosition() - spot).Flat();
    return CrewExit{
        CrewExit::Way::Deck, spot, toPlayer.Length() < 0.1f ? hull.Forward() : toPlayer, {}, boat};
  }
  return CrewExit{CrewExit::Way::Door, hull.Require<vehicles::BoatController>().GetWaterExitPosition(),
                  hull.Forward()};
}

// To stop a patrol is a crime. But its driver also leaves a car that others have wrecked, or that has sunk.
void PoliceSpawnController::BlameFor(const Rider& rider) const {
  if (_runtimeState.IsWanted) return;
  const CarUnit& vehicle = *rider->CarUnit();
  const scene::IDamage* damage = vehicle.Damage();
  const bool isWreck = damage && damage->GetHealthPercent() <= rider->Brain().Settings->leaveCarHealthPercent;
  const bool hasSunk =
      !rider->IsBoat() && WaterLevel::IsKnown() && vehicle.Position().y < WaterLevel::Height();
  if ((isWreck || hasSunk) && !(damage && _world.player.IsPlayerDamageSource(damage->GetLastAttacker())))
    return;
  _gameMachine.Wanted();
}

Task<> PoliceSpawnController::OnRiderLeftCarAsync(Self self, Rider rider) {
  rider->HideOnMap();
  npc::HumanActorUnit* actor = rider->Driver().Actor.Get();
  const Vec3 seat = actor ? actor->Position() : rider->GetPosition();
  if (actor && actor->IsSpawned()) self->_world.actors.Release(actor);
  const Ref<CarUnit> vehicle = rider->CarUnit();
  if (!vehicle || !vehicle->IsSpawned() || !vehicle->Transform()->IsActive())
    co_return;  // it is being taken away

  const std::optional<CrewExit> exit = self->FindExit(*vehicle, seat);
  if (!exit) co_return self->BlameFor(rider);
  const Ref pool(self->_world.officers);
  HumanBotUnit* unit = co_await pool->PoolAsync(rider->Driver().NpcSettings, exit->position,
                                                engine::Quat::LookRotation(exit->facing.Flat()));
  if (IsOpen(self) && vehicle && vehicle->IsSpawned()) co_return self->AddCrew(rider, *unit, *exit);
  pool->Release(unit);
  if (exit->deck) exit->deck->CloseDeck();
}

void PoliceSpawnController::AddCrew(const Rider& rider, HumanBotUnit& unit, const CrewExit& exit) {
  if (exit.deck) {
    exit.deck->SetDeckCrew(unit, IsPlayerSeen(),
                           [self = Ref(this), rider, officer = Ref(unit), boat = exit.deck] {
                             Task<> returning = ReturnToWheelAsync(self, rider, officer, boat);
                             npc::SpawnTasks::Observe(returning);
                             return returning;
                           });
  }
  auto officer = std::make_shared<npc::PolicePedestrian>(unit);
  officer->SetDeckBoat(exit.deck.Get());
  _unitRegistry.AddPedestrian(officer, _runtimeState.IsWanted);
  if (exit.way == CrewExit::Way::Shot) return unit.Kill(exit.killer.Get());

  if (exit.way == CrewExit::Way::Overboard)
    BoatEjection::Throw(&unit, rider->CarUnit()->Transform(), exit.facing);
  _pedestrianController.SetStartingSettings(officer);
  BlameFor(rider);
}

Task<> PoliceSpawnController::ReturnToWheelAsync(Self self, Rider rider, Ref<HumanBotUnit> officer,
                                                 Ref<PoliceBoat> boat) {
  const Ref<CarUnit> vehicle = rider->CarUnit();
  if (!IsOpen(self) || !vehicle) co_return;
  core::UnitSettings* driverNpc = rider->Driver().NpcSettings;
  const Ref actors(self->_world.actors);
  npc::HumanActorUnit* actor = co_await actors->PoolAsync(
      self->_settings.characters->GetActorByNpc(driverNpc), vehicle->Position(), vehicle->Rotation());
  const bool isWheelFree = boat && boat->IsDeckOpen() && vehicle && vehicle->IsSpawned() &&
                           !vehicle->EnterableVehicle()->HasDriver();
  if (!IsOpen(self) || !isWheelFree) co_return actors->Release(actor);

  const PoliceDriver driver =
      CreateDriverBrain(*vehicle, self->_settings, self->_world, self->IsPlayerSeen());
  auto next = std::make_shared<npc::PoliceRider>(*vehicle, *actor, driverNpc, driver.brain, driver.mayLeave);
  next->SetResourceUnits(rider->ResourceUnits());
  if (!self->_unitRegistry.TryReplaceRider(rider, next)) {
    next->Release();
    co_return actors->Release(actor);
  }
  boat->CloseDeck();
  self->_world.officers.Release(officer.Get());
  if (vehicle->DriverRig()) actor->SetRig(*vehicle->DriverRig());
  driver.brain->EnterVehicle(vehicle->EnterableVehicle());
  self->_riderController.SetStartingSettings(next);
}

}  // namespace wanted
