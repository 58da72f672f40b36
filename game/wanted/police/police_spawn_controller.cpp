/*
 * Finds places for police units, fetches the units from pools and hands them to the registry.
 * TrySpawnVehicle chooses between a boat route, a road route and the nearest street; each of these
 * ends in SpawnVehicleAsync, which wraps CreateVehicleAsync. Pool calls suspend, so IsOpen and
 * canSpawn are asked again after each of them, and units that are no longer wanted go back. The
 * cached water answer and _isRoadNodeSpawnPending are shared between calls.
 */
#include "game/wanted/police/police_spawn_controller.h"

#include "engine/base/rng.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/npc/spawning/spawn_utils.h"
#include "game/npc/units/human_actor_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/vehicles/features/ai/driver_brain.h"
#include "game/vehicles/physics/boats/boat_navigation.h"
#include "game/wanted/police/police_drivers.h"
#include "game/wanted/police/police_pedestrian_controller.h"
#include "game/wanted/police/police_rider_controller.h"
#include "game/wanted/police/police_unit_registry.h"
#include "game/wanted/wanted_runtime_state.h"

namespace wanted {

using core::UnitCategory;
using engine::Quat;
using engine::Ref;
using engine::Task;
using engine::Vec3;
using npc::SpawnUtils;
using vehicles::BoatNavigation;

namespace {

constexpr float kLowWantedLevelSpawnDistanceMultiplier = 2;  // a small crime gives a head start
constexpr float kOfficerAngleRange = 72;                     // degrees to both sides of straight behind
constexpr float kRoadNodeSpawnClearance = 12;                // m
constexpr float kWaterCheckInterval = 0.5f;                  // s
constexpr float kWaterHysteresis = 15;  // m that he has to go farther inland before the boats give up

}  // namespace

PoliceSpawnController::PoliceSpawnController(const WantedSettings& settings, const WantedRuntimeState& state,
                                             PoliceUnitRegistry& units,
                                             PolicePedestrianController& pedestrians,
                                             PoliceRiderController& riders, state::GameMachine& gameMachine,
                                             const PoliceWorld& world)
    : _settings(settings),
      _runtimeState(state),
      _unitRegistry(units),
      _pedestrianController(pedestrians),
      _riderController(riders),
      _gameMachine(gameMachine),
      _world(world) {
  // Riders report to the registry, so this one subscription also covers those added later.
  units.RiderLeftCar.Add(this, &PoliceSpawnController::OnRiderLeftCar);
}

// Coroutines under way see the flag through IsOpen when they resume; unsubscribing keeps drivers
// who get out later from starting new work here.
void PoliceSpawnController::Dispose() {
  _disposed = true;
  _unitRegistry.RiderLeftCar.Remove(this, &PoliceSpawnController::OnRiderLeftCar);
}

// The function goes to a driver's brain and may be asked long after this call, hence the Ref:
// without a controller it answers false.
std::function<bool()> PoliceSpawnController::IsPlayerSeen() {
  return [self = Ref(this)] { return self && self->_runtimeState.IsPlayerInSearchRadius; };
}

// --- water ---

bool PoliceSpawnController::IsPlayerOnWater() const {
  const player::PlayerHandler& player = _world.player;
  return player.IsOnBoat() || player.IsSwimming() || player.IsStandingOnBoat();
}

bool PoliceSpawnController::IsPlayerNearWater() {
  const float now = engine::TheClock().Time();
  if (now < _nextWaterCheckTime) return _isPlayerNearWater;
  // The next check time stays untouched here, so the first call after he becomes wanted looks at
  // the water at once instead of reusing this false.
  if (!_runtimeState.IsWanted && !_unitRegistry.HasBoats()) return _isPlayerNearWater = false;
  _nextWaterCheckTime = now + kWaterCheckInterval;
  // With a playerWaterDistance of 40 m he becomes near within 40 m and stays so within 55 m.
  // Without the margin, a player walking along the limit would make orders flip between cars and
  // boats.
  const float reach = _settings.boats.playerWaterDistance + (_isPlayerNearWater ? kWaterHysteresis : 0);
  return _isPlayerNearWater = BoatNavigation::IsNearOpenWater(_world.PlayerPosition(), reach);
}

// A driver is judged by his vehicle alone, so on a coast road he still gets cars. For anyone else,
// being near the water is enough.
bool PoliceSpawnController::ShouldSpawnBoats() {
  if (_world.player.IsDriver()) return _world.player.IsOnBoat();
  return IsPlayerOnWater() || IsPlayerNearWater();
}

PoliceSpawnController::Path PoliceSpawnController::CalculateBoatPath() const {
  Vec3 water;
  if (!BoatNavigation::TryFindNearbyOpenWater(GetVehicleDestination(), _settings.boats.playerWaterDistance,
                                              water))
    return {};
  for (int tries = 0; tries < _settings.maxSpawnRetries; ++tries) {
    // Drawn anew for each try, unlike in TryCalculateVehiclePath, where one distance serves all
    // tries.
    const float distance =
        GetSpawnDistance(_settings.minVehicleSpawnDistance, _settings.maxVehicleSpawnDistance);
    Path route = BoatNavigation::CreatePath(DrawVehiclePoint(distance, _settings.driverFov), water,
                                            _settings.boats.sampleDistance);
    if (route.size() > 1) return route;
  }
  return {};
}

// --- where ---

float PoliceSpawnController::GetSpawnDistance(float least, float most) const {
  return engine::TheRandom().Range(least, most) *
         (_runtimeState.IsManhunt() ? 1 : kLowWantedLevelSpawnDistanceMultiplier);
}

float PoliceSpawnController::GetSpawnFieldOfView() const {
  return _world.player.GetPlayerMode() == player::PlayerMode::Driver ? _settings.driverFov
                                                                     : _settings.defaultFov;
}

// Out of the search radius, vehicles head for where he was last known to be, so they do not follow
// a player they have lost.
Vec3 PoliceSpawnController::GetVehicleDestination() const {
  return _runtimeState.IsPlayerInSearchRadius ? _world.PlayerPosition()
                                              : _runtimeState.LastKnownPlayerPosition;
}

// Dereferences the camera, so there must be one; TrySpawnVehicle turns an order down without it
// before any route is sought.
Vec3 PoliceSpawnController::DrawVehiclePoint(float distance, float fieldOfView) const {
  return SpawnUtils::GetSpawnPosition(*_world.player.GetCameraTransform(), SpawnUtils::HalfCircleAngle,
                                      fieldOfView, distance, distance + _settings.frontVehicleSpawnOffset,
                                      true)
      .Position;
}

// The field of view counts to either side of his direction: with 60, a point 50 degrees off is in
// view and one 70 degrees off is not. Heights are dropped first.
bool PoliceSpawnController::IsInPlayerView(Vec3 point) const {
  const player::PlayerHandler& player = _world.player;
  return Vec3::Angle(player.GetDirection().Flat(), (point - player.GetPosition()).Flat()) <=
         GetSpawnFieldOfView();
}

// Boats do not count. A car 11 m away blocks the node, one exactly 12 m away does not.
bool PoliceSpawnController::IsRoadNodeFree(Vec3 point) const {
  return std::ranges::none_of(_unitRegistry.Riders(), [&](const Rider& rider) {
    return !rider->IsBoat() && Vec3::Distance(rider->GetPosition(), point) < kRoadNodeSpawnClearance;
  });
}

// --- officers ---

std::optional<Vec3> PoliceSpawnController::FindOfficerPlace() const {
  const engine::Node* camera = _world.player.GetCameraTransform();
  for (int tries = 0; camera && tries < _settings.maxSpawnRetries; ++tries) {
    const float distance = GetSpawnDistance(_settings.minSpawnDistance, _settings.maxSpawnDistance);
    const npc::SpawnPoint point =
        SpawnUtils::GetSpawnPosition(*camera, kOfficerAngleRange, GetSpawnFieldOfView(), distance,
                                     distance + _settings.frontSpawnOffset, true);
    Path path;
    if (_world.paths.IsReachableByPedestrian(point.Position, _runtimeState.LastKnownPlayerPosition, path,
                                             _settings.maxHumanSpawnDistanceError) &&
        !path.empty()) {
      // The start of the path is taken rather than the drawn point, so the officer stands where
      // his walk to the player's last known position begins.
      return path.front();
    }
  }
  return std::nullopt;
}

Task<bool> PoliceSpawnController::TrySpawnPedestrianAsync(WantedResource resource, CanSpawn canSpawn) {
  const Self self(this);
  const std::optional<Vec3> place = IsOpen(self) && canSpawn() ? FindOfficerPlace() : std::nullopt;
  if (!place) co_return false;

  // Held apart from the controller, which may be gone when the unit arrives, so that the unit can
  // still be given back.
  const Ref pool(_world.officers);
  npc::HumanBotUnit* unit =
      co_await pool->PoolAsync(resource.GetUnit(), *place + Vec3::Up() * SpawnUtils::FootHeightOffset,
                               Quat::LookRotation((_runtimeState.LastKnownPlayerPosition - *place).Flat()));
  // Fetching the unit takes time in which the controller may be disposed or the order lapse, so
  // both are asked a second time before the officer is registered.
  if (!IsOpen(self) || !canSpawn()) {
    pool->Release(unit);
    co_return false;
  }
  auto officer = std::make_shared<npc::PolicePedestrian>(*unit);
  _unitRegistry.AddPedestrian(officer, _runtimeState.IsWanted);
  _pedestrianController.SetStartingSettings(officer);
  co_return true;
}

// --- vehicles ---

bool PoliceSpawnController::TrySpawnVehicle(const WantedResource& resource, CanSpawn canSpawn,
                                            std::function<void()> onComplete) {
  // On false onComplete is not called; true means that an order is under way, not that a vehicle
  // exists, as it may still give up later.
  if (resource.units.empty() || !_world.player.GetCameraTransform()) return false;
  const VehicleOrder order{resource, std::move(canSpawn), std::move(onComplete)};
  const UnitCategory category = resource.units.front()->unitCategory;
  const bool drives = category == UnitCategory::Car || category == UnitCategory::Tank;
  // Near water, cars and tanks are replaced by the configured boat, while helicopters keep coming.
  // If no boat route is found the order fails here, without trying the roads.
  if (drives && _settings.boats.unit && ShouldSpawnBoats()) return TrySpawnBoat(_settings.boats.unit, order);
  if (category == UnitCategory::Boat) return TrySpawnBoat(resource.GetUnit(), order);
  return TryCalculateVehiclePath(order) || TrySpawnFromNearestRoad(order);
}

bool PoliceSpawnController::TrySpawnBoat(core::UnitSettings* boat, const VehicleOrder& order) {
  Path route = CalculateBoatPath();
  if (route.size() < 2) return false;
  SpawnVehicleAsync(this, boat, std::move(route), order).Forget();
  return true;
}

bool PoliceSpawnController::TryCalculateVehiclePath(const VehicleOrder& order) {
  npc::PathHandler& paths = _world.paths;
  const float distance =
      GetSpawnDistance(_settings.minVehicleSpawnDistance, _settings.maxVehicleSpawnDistance);
  for (int tries = 0; tries < _settings.maxSpawnRetries; ++tries) {
    const Vec3 point = DrawVehiclePoint(distance, GetSpawnFieldOfView());
    // The nearest node may lie far from the drawn point, even in the player's view, so a node
    // beyond the allowed error costs one try.
    const std::optional<Vec3> start = paths.GetNearestRoadNode(point);
    // Over the ground: the point lies high up when the player flies.
    if (!start || (*start - point).Flat().Length() > _settings.maxVehicleSpawnDistanceError) continue;
    const std::optional<Vec3> end = paths.GetNearestRoadNode(GetVehicleDestination());
    // The destination does not depend on the drawn point, so further tries would not help.
    if (!end) return false;
    // The path may arrive after this call has returned, so the callback keeps its own copy of the
    // order and a Ref that CreateVehicleAsync tests.
    auto onPath = [self = Ref(this), order](Path road) {
      SpawnVehicleAsync(self, order.resource.GetUnit(), std::move(road), order).Forget();
    };
    paths.CreateRoadPath(*start, *end, onPath, true);
    return true;
  }
  return false;
}

// For a player who is far from all streets: they come across country from the nearest, helicopters also over the sea.
bool PoliceSpawnController::TrySpawnFromNearestRoad(VehicleOrder order) {
  // Orders for the same destination would get the same node, so one at a time is let through.
  if (_isRoadNodeSpawnPending) return false;
  const Vec3 destination = GetVehicleDestination();
  const std::optional<Vec3> node = _world.paths.GetNearestRoadNode(destination);
  const float nearest =
      GetSpawnDistance(_settings.minVehicleSpawnDistance, _settings.maxVehicleSpawnDistance);
  // Fails when a street is close enough for ordinary spawns: with a drawn distance of 100 m, a
  // node 90 m away is refused and one 130 m away is taken.
  if (!node || Vec3::Distance(*node, destination) < nearest || IsInPlayerView(*node) ||
      !IsRoadNodeFree(*node)) {
    return false;
  }
  const bool flies = order.resource.units.front()->unitCategory == UnitCategory::Helicopter;
  Path route = flies ? Path{*node, destination} : _world.paths.CreateNavMeshVehiclePath(*node, destination);
  if (route.size() < 2) return false;

  // Set before the spawn starts, because onComplete clears it and a spawn that ends at once would
  // otherwise leave it set for good.
  _isRoadNodeSpawnPending = true;
  // Wraps the caller's onComplete, which still runs when the controller is gone.
  order.onComplete = [self = Ref(this), then = order.onComplete] {
    if (self) self->_isRoadNodeSpawnPending = false;
    then();
  };
  SpawnVehicleAsync(this, order.resource.GetUnit(), std::move(route), order).Forget();
  return true;
}

// Calls onComplete whether the vehicle came, the attempt gave up or an exception was thrown. If an
// exception skipped it, _isRoadNodeSpawnPending would stay set and block the nearest street from
// then on.
Task<> PoliceSpawnController::SpawnVehicleAsync(Self self, core::UnitSettings* vehicle, Path route,
                                                VehicleOrder order) {
  try {
    co_await CreateVehicleAsync(self, vehicle, std::move(route), order);
  } catch (...) {
    core::CrashLogger::LogException(std::current_exception());
  }
  order.onComplete();
}

Task<> PoliceSpawnController::CreateVehicleAsync(Self self, core::UnitSettings* vehicle, Path route,
                                                 VehicleOrder order) {
  auto isStillWanted = [&] { return IsOpen(self) && order.canSpawn(); };
  if (!isStillWanted()) co_return;
  const WantedSettings& settings = self->_settings;
  const bool isBoat = vehicle->unitCategory == UnitCategory::Boat;
  // Boat routes already run over open water; road paths are first fitted to the lane. This may
  // change the number of points, hence the size test after it.
  if (!isBoat) route = npc::PathHandler::ProcessRoadPath(route, LaneOf(settings));
  // Two that were ordered together may have drawn the same street corner.
  if (route.size() < 2 || (!isBoat && !self->IsRoadNodeFree(route[0]))) co_return;

  core::UnitSettings* driverNpc = order.resource.GetSecondaryUnit();
  const Vec3 position = route[0] + Vec3::Up() * SpawnUtils::VehicleSpawnOffset;
  // Looks along the first stretch of the route, flattened so that the vehicle starts level on a
  // slope.
  const Quat facing = Quat::LookRotation((route[1] - route[0]).Flat());
  const Ref cars(self->_world.cars);
  const Ref actors(self->_world.actors);
  const Ref<npc::CarUnit> car = co_await cars->PoolAsync(vehicle, position, facing);
  Ref<npc::HumanActorUnit> actor;
  // If the order lapsed while the car was fetched, no driver is requested; the empty actor then
  // leads to the release below.
  if (isStillWanted())
    actor = co_await actors->PoolAsync(settings.characters->GetActorByNpc(driverNpc), position, facing);

  if (actor && car && isStillWanted()) {
    const PoliceDriver driver = CreateDriverBrain(*car, settings, self->_world, self->IsPlayerSeen());
    if (car->DriverRig()) actor->SetRig(*car->DriverRig());
    // The driver has to be seated before he gets his waypoints and the pair is registered. If he
    // cannot enter, both units go back to their pools.
    if (driver.brain->EnterVehicle(car->EnterableVehicle())) {
      driver.brain->SetWaypoints(std::move(route), false, false);
      auto rider = std::make_shared<npc::PoliceRider>(*car, *actor, driverNpc, driver.brain, driver.mayLeave);
      rider->SetResourceUnits(order.resource.units);
      self->_riderController.SetStartingSettings(rider);
      self->_unitRegistry.AddRider(rider, self->_runtimeState.IsWanted);
      co_return;
    }
  }
  // Reached by whatever did not end in a registered rider; success returns above and keeps both
  // units.
  if (actors) actors->Release(actor.Get());
  if (cars) cars->Release(car.Get());
}

}  // namespace wanted
