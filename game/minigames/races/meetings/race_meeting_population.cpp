/*
 * Spawns a meeting's people and vehicles at their places, hands them to the controller and later
 * replaces vehicles that are gone. SpawnAsync has to succeed first, since the controller is made
 * at its very end and UpdateFrame does nothing without it. Spawned units are locked against
 * release; the two Release methods take them out of the controller, unlock them and give them back
 * to their pool. A replaced vehicle's place waits in _emptyPlaces until FillEmptyPlaceAsync has
 * put another there.
 */
#include "game/minigames/races/meetings/race_meeting_population.h"

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/scene/node.h"
#include "game/core/base/any_of.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/npc/roles/static_roles.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/spawning/unit_volume.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/inventory_mapper_provider.h"
#include "game/vehicles/features/garage/vehicle_promo_view.h"

namespace minigames {

using core::UnitSettings;
using Self = RaceMeetingPopulation;

namespace {

constexpr float kVehicleDrop = 1.3f;     // metres
constexpr float kOutOfSight = 160;       // metres, as for all that is parked in the city
// Used both ways: a vehicle this far from its place has left it, and another one nearer than this
// occupies it.
constexpr float kMoved = 5;              // metres
constexpr float kPauseAfterFailure = 5;  // seconds

}  // namespace

Self::RaceMeetingPopulation(const Links& links, const RacesMeetingsConfig& config,
                            const RacingMeetingView& meeting)
    : _links(links), _config(config), _meeting(meeting) {}

Self::~RaceMeetingPopulation() = default;

// On false, whatever was spawned so far stays in _npcs and _vehicles until Dispose releases it.
engine::Task<bool> Self::SpawnAsync(engine::CancellationToken token) {
  _token = token;
  const engine::Vec3 middle = _meeting.MeetingSpawnPosition;
  // Covers all the ground the people may walk on, and is waited for before anybody is put there.
  // Held until Dispose.
  _ground = _links.solids.Hold(
      world::Area::Around({middle.x, middle.z}, {}).Grown(_config.NpcBehaviour.ActivityRadius));
  co_await _ground.Ready();
  if (token.IsCancelled()) co_return false;

  // With no people configured there is nothing to choose from, and the meeting goes without. The
  // same holds for vehicles below.
  for (size_t i = 0; i < _meeting.npcPlaces.size() && !_config.Npcs.empty(); ++i) {
    if (!co_await SpawnNpcAsync(_meeting.npcPlaces[i], token)) co_return false;
  }
  const std::vector<UnitSettings*> models = _config.GetVehicles(_meeting.Transport);
  std::vector<RaceMeetingNpcController::Vehicle> parked;
  for (size_t i = 0; i < _meeting.transportPlaces.size() && !models.empty(); ++i) {
    if (!co_await SpawnVehicleAsync(core::AnyOf(models), _meeting.transportPlaces[i], token)) co_return false;
    parked.push_back(_vehicles.back().role->GetConcreteUnit());
  }
  _npcController.emplace(_config.NpcBehaviour, _npcs, std::move(parked), middle);
  co_return true;
}

engine::Task<bool> Self::SpawnNpcAsync(engine::Pose place, engine::CancellationToken token) {
  UnitSettings* model = core::AnyOf(_config.Npcs);
  const engine::Ref<npc::HumanBotUnit> unit =
      co_await _links.spawns.Npc.PoolAsync(model, place.position, place.rotation, token);
  // Entered before the wait, so that Dispose finds him even if he never gets ready.
  _npcs.push_back(unit);
  unit->LockRelease();
  // A frame counts for half a second at most, so a freeze of 4 s doesn't use up 4 s of the
  // timeout.
  for (float waited = 0; !unit->IsInitialized();
       waited += std::min(engine::TheClock().UnscaledDeltaTime(), 0.5f)) {
    if (waited >= NpcInitializationTimeout) {
      core::CrashLogger::LogError("Race meeting NPC did not initialize: " + model->Key() + ".");
      co_return false;
    }
    co_await engine::NextFrame();
    // He may have vanished during the frame.
    if (token.IsCancelled() || !unit) co_return false;
  }
  unit->SetWanderStationary();
  // Lives for the set-up only, unlike a vehicle's role, which is kept in Parked.
  npc::StaticPedestrian role;
  role.Init(*unit);
  role.Prepare();
  role.Activate();
  co_return true;
}

engine::Task<bool> Self::SpawnVehicleAsync(UnitSettings* model, engine::Pose place,
                                           engine::CancellationToken token) {
  // Looked up before spawning, so that a model without an item leaves no vehicle behind.
  auto* item =
      dynamic_cast<state::NonConsumableObject*>(_links.inventoryMapper.GetItemObjectByUnitSettings(model));
  if (!item) {
    core::CrashLogger::LogError("Race meeting vehicle has no inventory item: " + model->Key() + ".");
    co_return false;
  }
  co_await engine::NextFrame();  // one a frame
  if (token.IsCancelled()) co_return false;
  npc::CarUnit* unit = co_await _links.spawns.Car.PoolAsync(
      model, place.position + engine::Vec3::Up() * kVehicleDrop, place.rotation, token);
  // A unit from the pool may still carry the view from earlier use, and a second one would sit on
  // top of it.
  if (!unit->Transform()->GetFirstBelow<vehicles::VehiclePromoView>()) {
    vehicles::VehiclePromoView::Create(*unit->Transform(), *item, _links.inventory,
                                       *_config.VehiclePromoIconTemplate,
                                       unit->GetRoofOffset() + _config.VehiclePromoIconOffset);
  }
  unit->LockRelease();
  // The role is held by pointer, so it stays where it is when the vector grows and moves its
  // elements.
  npc::StaticVehicle& role =
      *_vehicles.emplace_back(Parked{std::make_unique<npc::StaticVehicle>(), place}).role;
  role.Init(*unit);
  role.Prepare();
  role.Activate();
  co_return true;
}

void Self::UpdateFrame(float deltaTime, engine::Vec3 player) {
  if (!_npcController) return;
  _npcController->UpdateFrame(deltaTime);
  _pause -= deltaTime;
  // One replacement at a time: nothing is looked at while the last one is still being filled.
  if (_pause <= 0 && _filling.IsDone()) ReplaceVehicles(player);
}

// Takes away one vehicle at most in a call, then tries the last empty place. The meeting as well
// as the vehicle must be far from the player, so that he sees neither go.
void Self::ReplaceVehicles(engine::Vec3 player) {
  auto isOutOfSight = [&](engine::Vec3 at) { return engine::Vec3::Distance(at, player) > kOutOfSight; };
  if (!isOutOfSight(_meeting.MeetingSpawnPosition)) return;
  auto gone = std::ranges::find_if(_vehicles, [&](const Parked& vehicle) {
    const npc::CarUnit* unit = vehicle.role->GetConcreteUnit();
    // IsGone comes first, as it rules out a missing unit before its position is read.
    return vehicle.IsGone() && isOutOfSight(unit->Position()) && IsFree(vehicle.place, unit);
  });
  if (gone != _vehicles.end()) {
    // Copied out first, since the entry is erased below.
    _emptyPlaces.push_back(gone->place);
    Release(*gone->role);
    _vehicles.erase(gone);
  }
  if (!_emptyPlaces.empty() && IsFree(_emptyPlaces.back())) _filling = FillEmptyPlaceAsync();
}

// A wreck 2 m from its own place would block it for good, so ReplaceVehicles passes it as the one
// to overlook.
bool Self::IsFree(const engine::Pose& place, const npc::CarUnit* but) const {
  return std::ranges::none_of(_links.spawns.Car.Spawned(), [&](const npc::CarUnit* unit) {
    return unit != but && FlatDistance(unit->Position(), place.position) < kMoved;
  });
}

// A wreck counts even if it hasn't moved, a working vehicle only beyond 5 m. One that is lent out
// doesn't count, nor does a role without a unit.
bool Self::Parked::IsGone() const {
  const npc::CarUnit* unit = role->GetConcreteUnit();
  return unit && !unit->IsLent() &&
         (unit->IsDead() || FlatDistance(unit->Position(), place.position) > kMoved);
}

engine::Task<> Self::FillEmptyPlaceAsync() {
  // Set before the attempt, so that each way of failing leaves the wait in place. Success clears
  // it at the end.
  _pause = kPauseAfterFailure;
  const std::vector<UnitSettings*> models = _config.GetVehicles(_meeting.Transport);
  if (!co_await SpawnVehicleAsync(core::AnyOf(models), _emptyPlaces.back(), _token)) co_return;
  // Still the place just filled, because UpdateFrame adds none while this task runs. On failure it
  // stays in the list for another try.
  _emptyPlaces.pop_back();
  _npcController->AddVehicle(_vehicles.back().role->GetConcreteUnit());
  _pause = 0;
}

bool Self::Overlaps(const npc::IUnit& unit, std::span<const core::SpawnVolume> volumes) {
  if (!unit.IsSpawned()) return false;
  const auto box = npc::VolumeOf(unit);
  return box &&
         std::ranges::any_of(volumes, [&](const core::SpawnVolume& volume) { return box->Overlaps(volume); });
}

// Spares the player's vehicle and whatever is lent out. The places don't go into _emptyPlaces, so
// no replacement comes.
void Self::ReleaseIn(std::span<const core::SpawnVolume> volumes, const npc::CarUnit* playerVehicle) {
  auto isInTheWay = [&](const npc::IUnit* unit) {
    return unit && unit != playerVehicle && !unit->IsLent() && Overlaps(*unit, volumes);
  };
  // Backwards, so that erasing one doesn't shift those still to be looked at.
  for (size_t i = _vehicles.size(); i-- > 0;) {
    if (!isInTheWay(_vehicles[i].role->GetUnit())) continue;
    Release(*_vehicles[i].role);
    _vehicles.erase(_vehicles.begin() + long(i));
  }
  for (size_t i = _npcs.size(); i-- > 0;) {
    if (!isInTheWay(_npcs[i].Get())) continue;
    Release(*_npcs[i]);
    _npcs.erase(_npcs.begin() + long(i));
  }
}

void Self::Dispose() {
  // While the units are still here, so that the people get their reactions back. With the
  // controller gone, the releases below skip it.
  if (_npcController) _npcController->Dispose();
  _npcController.reset();
  for (auto& unit : std::exchange(_npcs, {})) {
    if (unit) Release(*unit);
  }
  for (const Parked& vehicle : std::exchange(_vehicles, {})) Release(*vehicle.role);
  _ground = {};
}

void Self::Release(npc::HumanBotUnit& unit) {
  if (_npcController) _npcController->RemoveNpc(unit);
  unit.UnlockRelease();
  _links.spawns.Npc.Release(&unit);
}

// The unit is fetched before the role is disposed of, as it is needed afterwards.
void Self::Release(npc::StaticVehicle& role) {
  npc::CarUnit* unit = role.GetConcreteUnit();
  role.Dispose();
  if (!unit) return;
  if (_npcController) _npcController->RemoveVehicle(*unit);
  unit->UnlockRelease();
  _links.spawns.Car.Release(unit);
}

}  // namespace minigames
