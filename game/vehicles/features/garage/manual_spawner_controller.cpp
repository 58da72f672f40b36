/*
 * Answers the player's calls for a vehicle and keeps the list of those put into the world for him.
 * A call passes the race gate, finds a place on land or water, waits for a unit from the pool, and
 * ends with the unit registered and shown as called. Other features enter at SpawnVehicle with
 * their own place, past the gate, the block count and the sign. Units leave through the manager,
 * whose release event takes them off the list. Init supplies the manager and the other helpers, so
 * it comes before any call.
 */
#include "game/vehicles/features/garage/manual_spawner_controller.h"

#include <algorithm>

#include "game/core/catalogues/unit_settings.h"
#include "game/npc/roles/simple_roles.h"
#include "game/npc/spawning/releaser.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/traffic/path_handler.h"
#include "game/npc/units/car_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/vehicles/features/garage/called_vehicle.h"
#include "game/vehicles/features/garage/manual_spawner_manager_data.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace vehicles {

using core::UnitSettings;
using engine::Quat;
using engine::Vec3;
using npc::CarUnit;

static bool IsBoat(const UnitSettings& settings) {
  return settings.UnitCategory() == core::UnitCategory::Boat;
}

ManualSpawnerController::SpawnRequest::SpawnRequest(ManualSpawnerController& spawner,
                                                    const UnitSettings* settings)
    : _spawner(spawner), _settings(settings) {
  spawner._pending.push_back(settings);
}

// Takes out one entry, not all that are equal: with two calls for the same kind under way, the
// first to end leaves the other's mark in place. The controller may be gone before a waiting call
// is, hence the check.
ManualSpawnerController::SpawnRequest::~SpawnRequest() {
  if (_spawner) _spawner->_pending.erase(std::ranges::find(_spawner->_pending, _settings));
}

ManualSpawnerController::ManualSpawnerController(core::ICoroutineHandler& coroutines,
                                                 const ManualSpawnerManagerData& data)
    : _data(data), _releaseWorker(&coroutines, data.releaseWorker) {}

void ManualSpawnerController::Init(state::EventMachine& eventMachine, player::PlayerHandler& playerHandler,
                                   npc::PathHandler& pathHandler, npc::UnitManager<CarUnit>& carsManager) {
  _eventMachine = &eventMachine;
  _playerHandler = &playerHandler;
  _pathHandler = &pathHandler;
  _carsManager = &carsManager;
  carsManager.OnReleasedEvent.Add(this, &ManualSpawnerController::Forget);
  _releaseWorker.SetProcessCallback([this] { return ReleaseWorker(); });
}

// --- where ---

std::optional<engine::Pose> ManualSpawnerController::GetAim() const {
  const engine::Node* camera = _playerHandler->GetCameraTransform();
  if (!camera) return std::nullopt;
  // Flattened first, so that looking up or down does not change how far ahead the aim lies.
  Vec3 ahead = camera->Forward().Flat().Normalized();
  return engine::Pose{camera->Position() + ahead * _data.spawnRadius, Quat::LookRotation(ahead)};
}

// The one rule for both the question and the call. Nothing is found while calls are blocked or
// without settings. A boat can be called while he swims, other vehicles cannot.
std::optional<engine::Pose> ManualSpawnerController::FindPlaceFor(const UnitSettings* settings) const {
  if (IsSpawnBlocked() || !settings) return std::nullopt;
  if (IsBoat(*settings)) return GetBoatSpawnPose(settings);
  return _playerHandler->IsSwimming() ? std::nullopt : GetVehicleSpawnPose(*settings);
}

// --- coming and going ---

bool ManualSpawnerController::CanSpawnVehicle(const UnitSettings* settings) const {
  // For a boat that has not been measured yet, a yes means only that there is open water. The call
  // can still fail once its hull is known.
  return FindPlaceFor(settings).has_value();
}

bool ManualSpawnerController::IsSpawning(const UnitSettings* settings) const {
  return std::ranges::count(_pending, settings) > 0;
}

engine::Task<CarUnit*> ManualSpawnerController::TrySpawnVehicle(UnitSettings* settings) {
  // The watch starts before the wait, so a race that interferes while the unit is on its way shows
  // at the second check.
  const minigames::RaceInteractionGate::Watch races(RaceInteractions);
  if (races.IsDisturbed()) co_return nullptr;
  const std::optional<engine::Pose> place = FindPlaceFor(settings);
  if (!place) {
    TellThereIsNoPlace();
    co_return nullptr;
  }
  // The settings cannot be null here, since FindPlaceFor gives no place for null.
  engine::Task<CarUnit*> spawn = IsBoat(*settings) ? TrySpawnBoat(settings, *place)
                                                   : SpawnVehicle(settings, place->position, place->rotation);
  CarUnit* unit = co_await spawn;
  if (!races.IsDisturbed()) {
    // Null comes from a boat that found no room, and TrySpawnBoat has already told him.
    if (unit) ShowAsCalled(*unit);
    co_return unit;
  }
  ReleaseVehicle(unit);
  co_return nullptr;
}

void ManualSpawnerController::TellThereIsNoPlace() {
  _eventMachine->FireFailNotify(_data.messageErrorSpawnImpossible);
}

engine::Task<CarUnit*> ManualSpawnerController::SpawnVehicle(UnitSettings* settings, Vec3 position,
                                                             Quat rotation,
                                                             engine::CancellationToken cancellation) {
  engine::Ref self(this);
  SpawnRequest request(*this, settings);
  CarUnit* unit = co_await _carsManager->PoolAsync(settings, position, rotation, std::move(cancellation));
  // The wait may outlast the controller, so this comes before any use of its members.
  if (!self) throw engine::Cancelled();
  RegisterSpawnedVehicle(*unit);
  co_return unit;
}

// Shared by boats and all others. The unit is painted, put to sleep and listed before the event,
// so listeners find it complete.
void ManualSpawnerController::RegisterSpawnedVehicle(CarUnit& unit) {
  PaintAsHis(unit);
  if (IVehicle* vehicle = unit.Vehicle(); vehicle && vehicle->HasActivator())
    vehicle->GetActivator()->SleepVehicle();
  _vehicles.push_back(std::make_shared<npc::PlayerVehicle>(unit));
  OnVehicleSpawnedEvent(unit);
}

void ManualSpawnerController::ReleaseVehicle(CarUnit* unit) { _carsManager->Release(unit); }

// At once, whoever has released it, or its next user would lose it to a later pass.
void ManualSpawnerController::Forget(CarUnit& unit) {
  std::erase_if(_vehicles, [&](auto& role) { return role->GetConcreteUnit() == &unit; });
}

// The worker calls this through the callback set in Init. The pass is finished on return, and the
// empty routine leaves nothing to wait for.
engine::Routine ManualSpawnerController::ReleaseWorker() {
  npc::Releaser<npc::PlayerVehicle>(_data.releaseSettings)
      .TryRelease(_vehicles, _playerHandler->GetCameraTransform(),
                  [this](npc::PlayerVehicle& role) { _carsManager->Release(role.GetUnit()); });
  return {};
}

// Built first and connected in a second step, which looks up the path handler and the spawn
// manager among the other scene objects.
static const scene::SceneObject<ManualSpawnerController> row(
    "ManualSpawnerController",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<ManualSpawnerController>(game, *game.Data->manualSpawnerManagerData);
    },
    [](scene::GamePlayHandler& game, ManualSpawnerController& self) {
      self.Init(*game.EventMachine, *game.PlayerHandler, *game.Find<npc::PathHandler>(),
                game.Find<npc::SpawnManager>()->Car);
    },
    &scene::GamePlayHandler::ManualSpawnerController);

}  // namespace vehicles
