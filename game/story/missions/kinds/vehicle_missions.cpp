/*
 * Spawns the cars of a mission step in coroutines, then follows them by their events until all are
 * destroyed or all are parked. Each Load tests its Ref after a wait, because the mission may have
 * ended meanwhile, and raises OnStartedEvent after the last car. In the stealing step, getting in
 * or out sets _isDriven, and getting in sets _destination; the police check and ShowWay derive the
 * title, markers and checkpoint from them. Parking is counted only when he gets out.
 */
#include "game/story/missions/kinds/vehicle_missions.h"

#include "engine/data/archive.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/map/navigation/target_list.h"
#include "game/npc/units/car_unit.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/water/water_level.h"
#include "game/state/modes/game_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/story/missions/cast/mission_enemies_controller.h"
#include "game/story/missions/cast/mission_vehicles_controller.h"
#include "game/story/missions/mission_factory.h"
#include "game/story/missions/missions_handler.h"

namespace story {

using engine::Ref;
using npc::MissionVehicle;

MISSION_KIND(MissionExplodeVehicle, MissionExplodeVehicleData);
MISSION_KIND(MissionStealVehicle, MissionStealVehicleData);

namespace {

// Thrown out of the Load coroutines, whose tasks go to FailIfLost.
engine::InvalidOperation NoCar(const IMission& mission) {
  return engine::InvalidOperation("A car of the mission " + mission.GetID() + " has not appeared.");
}

}  // namespace

// --- blow them up ---

void MissionExplodeVehicleData::Fields(engine::Archive& a) {
  AbstractMissionData::Fields(a);
  a("vehicles", vehicles);
}

void MissionExplodeVehicleData::Check(const Report& report) const {
  AbstractMissionData::Check(report);
  if (vehicles.empty()) report("vehicles is empty");
  for (const VehicleSpawnSettings& car : vehicles) {
    if (!car.vehicle || !car.placeId) report("each of vehicles needs vehicle and placeId");
  }
}

void MissionExplodeVehicle::StartMission() {
  // Cars are held under the mission's id, and an earlier try used the same one, so loading waits
  // for their release. The callback may come late, hence its test of self and IsRunning.
  Context().VehiclesController.DoActionWhenMissionEntitiesReleased(GetID(),
                                                                   [self = Ref<MissionExplodeVehicle>(this)] {
                                                                     if (self && self->IsRunning())
                                                                       self->FailIfLost(Load(self));
                                                                   });
}

// One a frame: making a car takes some milliseconds.
engine::Task<> MissionExplodeVehicle::Load(Ref<MissionExplodeVehicle> self) {
  for (const VehicleSpawnSettings& settings : self->Data().vehicles) {
    co_await engine::NextFrame();
    // Needed after every co_await, and self has to be tested before it is used. Leaving here skips
    // OnStartedEvent.
    if (!self || !self->IsRunning()) co_return;
    auto vehicle = co_await self->Context().VehiclesController.SpawnEntity(self->GetID(), settings);
    if (!self || !self->IsRunning()) co_return;
    if (!vehicle) throw NoCar(*self);
    self->Context().VehiclesController.SetExplosionIcon(*vehicle);
    // Subscribed before the next car is awaited, so a car destroyed while others are still loading
    // is counted too.
    self->Listening.Add(vehicle->OnDeadEvent, self.Get(), &MissionExplodeVehicle::OnDead);
    self->Listening.Add(vehicle->OnDamagedEvent, self.Get(), &MissionExplodeVehicle::OnDamaged);
  }
  self->OnStartedEvent(self.Get());
}

void MissionExplodeVehicle::OnDamaged(MissionVehicle& vehicle) {
  Context().EnemiesController.AttackAlert(vehicle.GetPosition(),
                                          vehicle.ConcreteUnit()->Damage()->GetLastAttacker());
}

void MissionExplodeVehicle::OnDead(MissionVehicle&) {
  ++_explodedCount;
  if (Data().vehicles.size() > 1) OnUpdatedEvent(this, "vehicle_dead_" + std::to_string(_explodedCount));
  // Compared with the data and not with the cars present: with three cars listed, one destroyed
  // during loading gives 1 of 3 and cannot complete the mission.
  if (_explodedCount == int(Data().vehicles.size())) CompleteMission();
}

void MissionExplodeVehicle::CleanUp() { Context().VehiclesController.CancelEntities(GetID()); }

// --- steal them ---

void MissionStealVehicleData::Fields(engine::Archive& a) {
  AbstractMissionData::Fields(a);
  a("vehicles", vehicles)("vehicleMarkers", vehicleMarkers)("destinationMarkers", destinationMarkers);
}

void MissionStealVehicleData::Check(const Report& report) const {
  AbstractMissionData::Check(report);
  // Load takes _parking.front() after its loop, which needs at least one car.
  if (vehicles.empty()) report("vehicles is empty");
  for (const VehicleStealSettings& car : vehicles) {
    if (!car.vehicle.vehicle || !car.vehicle.placeId || !car.parkingPlace) {
      report("each of vehicles needs a vehicle with its placeId, and a parkingPlace");
    }
  }
}

engine::Task<> MissionStealVehicle::Load(Ref<MissionStealVehicle> self) {
  // Has to exist before the first car is added, since the enter and exit handlers that Add
  // subscribes use it.
  self->_checkpoint = self->Context().ItemsPool.PoolParticle(MissionParticleType::Checkpoint);
  self->_checkpoint->Hide();
  for (const VehicleStealSettings& settings : self->Data().vehicles) {
    auto vehicle = co_await self->Context().VehiclesController.SpawnEntity(self->GetID(), settings.vehicle);
    if (!self || !self->IsRunning()) co_return;
    if (!vehicle) throw NoCar(*self);
    // Cars are added strictly in the order of the data, so _parking[i] belongs to
    // Data().vehicles[i]. PutBack relies on that.
    self->Add({vehicle, vehicle->ConcreteUnit()->Transform(), self->Point(settings.parkingPlace)});
  }
  // The navigator may have this list already, and knows nothing of what came late.
  self->Targets->Activate(self->_parking.front().car.Get());
  self->Listening.Add(self->Context().MissionsManager.OnUpdateLoopEvent, self.Get(),
                      &MissionStealVehicle::FailIfSunk);
  // Polled, because the wanted state can change while he stays in the car.
  self->Listening.Add(self->Context().MissionsManager.OnUpdateLoopEvent, self.Get(),
                      &MissionStealVehicle::LookOutForPolice);
  state::PlayerMachine& player = self->Context().PlayerCore;
  self->Listening.Add(player.PrisonState.OnInsideEvent, self.Get(), &MissionStealVehicle::PutBack);
  self->Listening.Add(player.HospitalState.OnInsideEvent, self.Get(), &MissionStealVehicle::PutBack);
  self->OnStartedEvent(self.Get());
}

// Up to its seats in water nobody can drive it any more, and it never breaks down there.
void MissionStealVehicle::FailIfSunk() {
  auto isSunk = [](const Loot& loot) {
    return loot.car && loot.car->Position().y < scene::WaterLevel::SurfaceHeight();
  };
  // Without a known surface there is no height to compare with, so that test comes first.
  if (scene::WaterLevel::IsKnown() && std::ranges::any_of(_parking, isSunk))
    FailMission(core::WordIDs::mission_lost_vehicle);
}

void MissionStealVehicle::Add(const Loot& loot) {
  _parking.push_back(loot);
  Context().VehiclesController.SetExclamationIcon(*loot.vehicle);
  map::TargetOptions car = OptionsFor(Data().vehicleMarkers), place = OptionsFor(Data().destinationMarkers);
  // The tag lets OnExit show the cars again without naming each.
  car.Tag = Vehicle;
  place.Highlight = place.Visible = false;
  Targets->AddTarget(loot.car.Get(), car);
  Targets->AddTarget(loot.parkingPlace.Get(), place);

  // The handlers keep an index and not a reference: push_back for a later car may move the
  // vector's elements and leave a reference dangling.
  size_t index = _parking.size() - 1;
  Listening.Add(loot.vehicle->OnDeadEvent,
                [this](MissionVehicle&) { FailMission(core::WordIDs::mission_lost_vehicle); });
  Listening.Add(loot.vehicle->OnEnterVehicleEvent,
                [this, index](MissionVehicle&) { OnEnter(_parking[index]); });
  Listening.Add(loot.vehicle->OnExitVehicleEvent,
                [this, index](MissionVehicle&) { OnExit(_parking[index]); });
}

void MissionStealVehicle::OnEnter(const Loot& loot) {
  // The first entry turns Active into Used, so getting in again while it is Used adds no stars.
  if (loot.vehicle->GetState() == npc::MissionVehicleState::Active) {
    state::GameMachine& game = Context().GameCore;
    if (!game.WantedState.IsActive()) game.Wanted();
    game.IncrementWantedLevel(kStars);
    loot.vehicle->SetState(npc::MissionVehicleState::Used);
  }
  _isDriven = true;
  _destination = loot.parkingPlace;
  // Reads _isDriven and may call ShowWay, which reads _destination, so both are set before it.
  LookOutForPolice();
  // LookOutForPolice shows the way only when the chase begins or ends. Without a change, as when
  // nobody is after him, this call does it.
  ShowWay();
}

// The police wait for whoever drives straight to the parking place, so he is told to lose them first.
std::string MissionStealVehicle::GetTitle() const {
  return _isChased ? core::Ln::Get(core::WordIDs::goal_lose_police)
                   : GetTitleWithCounter(_parkedCount, Data().vehicles.size());
}

void MissionStealVehicle::LookOutForPolice() {
  const bool isChased = _isDriven && Context().GameCore.WantedState.IsActive();
  // Runs on every update, so it acts on changes alone. A chase that begins turns false into true,
  // hides the way and changes the title; one that ends at the wheel brings both back. If he gets
  // out instead, the title changes but OnExit chooses the markers.
  if (std::exchange(_isChased, isChased) == isChased) return;
  if (_isDriven) ShowWay();
  OnTitleChangedEvent(this);
}

// None while he is chased: it would lead him round the next corner, into their arms.
void MissionStealVehicle::ShowWay() {
  // A parking place that no longer exists gives null as well, and the checkpoint is then hidden.
  engine::Node* place = _isChased ? nullptr : _destination.Get();
  Targets->ShowOnly(place, true);
  place ? MissionItemPools::PlayAt(*_checkpoint, place->Position()) : _checkpoint->Hide();
}

// Where he was caught it may stand between walls, or in the police's own yard.
void MissionStealVehicle::PutBack() {
  for (size_t i = 0; i < _parking.size(); ++i) {
    npc::MissionVehicle& car = *_parking[i].vehicle;
    // Cars already delivered stay where they are. One whose parking place is gone counts as not
    // parked and is put back.
    const bool isParked = _parking[i].parkingPlace &&
                          Context().VehiclesController.IsParked(car, _parking[i].parkingPlace->Position());
    if (!isParked) Context().VehiclesController.PutBack(car, Data().vehicles[i].vehicle);
  }
}

void MissionStealVehicle::OnExit(const Loot& loot) {
  // Cleared first, so that LookOutForPolice ends the chase without calling ShowWay.
  _isDriven = false;
  CheckParking();
  // CheckParking may have completed the mission, and the lines below are for one that still runs.
  if (!IsRunning()) return;
  LookOutForPolice();
  _checkpoint->Hide();
  Targets->ShowOnlyWithTag(Vehicle);
  Targets->Activate(loot.car.Get());
}

void MissionStealVehicle::CheckParking() {
  // Counted afresh over all cars, so the result can also fall. With two cars, parking the first
  // turns 0 into 1 and raises "parked_1"; the second raises "parked_2" and completes the mission.
  // Getting out elsewhere changes nothing and raises nothing.
  int parked = 0;
  for (const Loot& loot : _parking) {
    if (!loot.parkingPlace ||
        !Context().VehiclesController.IsParked(*loot.vehicle, loot.parkingPlace->Position())) {
      continue;
    }
    ++parked;
    loot.vehicle->UnsetIcon();
    loot.vehicle->LockDoors();
    Targets->Hide(loot.parkingPlace.Get());
    Targets->Remove(loot.car.Get());
  }
  bool hasChanged = std::exchange(_parkedCount, parked) != parked;
  if (hasChanged && Data().vehicles.size() > 1) OnUpdatedEvent(this, "parked_" + std::to_string(parked));
  if (parked == int(Data().vehicles.size())) CompleteMission();
}

void MissionStealVehicle::CleanUp() {
  MissionItemPools::GiveBack(_checkpoint);
  Context().VehiclesController.CancelEntities(GetID());
}

}  // namespace story
