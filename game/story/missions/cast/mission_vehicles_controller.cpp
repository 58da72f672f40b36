#include "game/story/missions/cast/mission_vehicles_controller.h"

#include "game/npc/units/car_unit.h"
#include "game/player/player_handler.h"
#include "game/story/missions/missions_service_data.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"

namespace story {

using Controller = MissionVehiclesController;
using engine::Vec3;
using npc::MissionVehicle;

namespace {

constexpr float kGroundReach = 10;  // metres around a car's place that stay solid
constexpr float kRoom = 6;          // metres that a new car needs around itself
constexpr float kLift = 0.6f;       // metres from the road to a car's origin, and a little to settle

}  // namespace

Controller::MissionVehiclesController(const MissionStage& stage, core::ICoroutineHandler& coroutines,
                                      npc::UnitManager<npc::CarUnit>& vehicleManager,
                                      world::CitySolids* solids)
    : _stage(stage),
      _coroutines(coroutines),
      _vehicleManager(vehicleManager),
      _solids(solids),
      _releaser(stage.data.vehiclesReleaseSettings) {}

engine::Task<Controller::Vehicle> Controller::Spawn(engine::Ref<Controller> self, std::string missionId,
                                                    VehicleSpawnSettings settings) {
  int version = self->_spawnVersions[missionId];
  auto isWanted = [&] { return self && version == self->_spawnVersions[missionId]; };
  const engine::Node* point = self->_stage.points.GetPoint(settings.placeId);
  if (!point) co_return nullptr;
  const MissionSpawnData pose{point->Position(), point->Rotation()};

  world::SolidsHold ground;
  if (self->_solids) {
    ground = self->_solids->HoldAlong({&pose.Position, 1}, kGroundReach);
    co_await ground.Ready();
    if (!isWanted()) co_return nullptr;
  }
  self->ClearPlace(missionId, pose.Position);
  npc::CarUnit* unit = co_await self->_vehicleManager.PoolAsync(
      settings.vehicle, pose.Position + Vec3::Up() * kLift, pose.Rotation);
  if (!isWanted()) {
    if (self) self->_vehicleManager.Release(unit);
    co_return nullptr;
  }
  Fleet& fleet = self->_entities[missionId];
  auto vehicle = std::make_shared<MissionVehicle>(int(fleet.vehicles.size()), *unit);
  unit->LockRelease();
  fleet.vehicles.push_back(vehicle);
  fleet.ground.push_back(std::move(ground));
  vehicle->AddListeners();
  vehicle->OnDeadEvent.Add(self.Get(), &Controller::LeaveEvents);
  co_return vehicle;
}

// The car of a lost try may still stand there.
void Controller::ClearPlace(const std::string& missionId, Vec3 place) {
  auto& vehicles = _entities[missionId].vehicles;
  for (const Vehicle& old : std::vector(vehicles)) {
    npc::CarUnit* unit = old->ConcreteUnit();
    if (!old->CanRelease() || !unit || unit->EnterableVehicle()->HasDriver()) continue;
    if (Vec3::Distance(unit->Position(), place) > kRoom) continue;
    std::erase(vehicles, old);
    Release(*old);
  }
}

void Controller::PutBack(MissionVehicle& vehicle, const VehicleSpawnSettings& settings) {
  const engine::Node* point = _stage.points.GetPoint(settings.placeId);
  npc::CarUnit* unit = vehicle.ConcreteUnit();
  if (!point || !unit || unit->EnterableVehicle()->HasDriver()) return;
  Vec3 place = point->Position();
  auto isInTheWay = [&](const npc::CarUnit* other) {
    return other != unit && Vec3::Distance(other->Position(), place) < kRoom;
  };
  while (std::ranges::any_of(_vehicleManager.Spawned(), isInTheWay)) place -= point->Forward() * kRoom;
  unit->Respawn(place + Vec3::Up() * kLift, point->Rotation());
}

void Controller::CancelEntities(const std::string& missionId) {
  ++_spawnVersions[missionId];
  auto found = _entities.find(missionId);
  if (found == _entities.end()) return;
  for (const Vehicle& vehicle : found->second.vehicles) {
    if (vehicle->CanRelease()) continue;
    vehicle->SetState(npc::MissionVehicleState::Unused);
    LeaveEvents(*vehicle);
  }
}

void Controller::DoActionWhenMissionEntitiesReleased(const std::string& missionId,
                                                     std::function<void()> action) {
  _coroutines.StartCoroutine(DoWhenReleased(missionId, std::move(action)));
}

engine::Routine Controller::DoWhenReleased(std::string missionId, std::function<void()> action) {
  while (_entities.contains(missionId) && !_entities[missionId].vehicles.empty())
    co_yield engine::Wait::Frame();
  action();
}

void Controller::SetIcon(MissionVehicle& vehicle, MissionIconType type) {
  vehicle.SetIcon(_stage.items.PoolIcon(type), _stage.data.vehicleBodyOffset);
}

bool Controller::IsParked(const MissionVehicle& vehicle, Vec3 place) const {
  return Vec3::Distance(vehicle.GetPosition(), place) <= _stage.data.parkingDistance;
}

std::vector<Controller::Vehicle> Controller::GetVehicles() const {
  std::vector<Vehicle> all;
  for (const auto& [missionId, fleet] : _entities)
    all.insert(all.end(), fleet.vehicles.begin(), fleet.vehicles.end());
  return all;
}

void Controller::ReleaseUnseen() {
  for (auto& [missionId, fleet] : _entities) {
    _releaser.TryRelease(fleet.vehicles, _stage.player.GetCameraTransform(),
                         [this](MissionVehicle& vehicle) { Release(vehicle); });
  }
  std::erase_if(_entities, [](const auto& entry) { return entry.second.vehicles.empty(); });
}

void Controller::Release(MissionVehicle& vehicle) {
  LeaveEvents(vehicle);
  npc::CarUnit* unit = vehicle.ConcreteUnit();
  if (!unit) return;
  if (unit->EnterableVehicle()) vehicle.UnlockDoors();  // for its next life
  unit->UnlockRelease();
  _vehicleManager.Release(unit);
}

void Controller::LeaveEvents(MissionVehicle& vehicle) {
  if (vehicle.ConcreteUnit()) vehicle.HideOnMap();
  vehicle.RemoveListeners();
  vehicle.OnDeadEvent.Remove(this, &Controller::LeaveEvents);
}

}  // namespace story
