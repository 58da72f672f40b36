/*
 * Counts the officers and vehicles in the registry against the current rule and orders what is
 * missing from the spawner. Requests and cancellations only change flags and the version; Update
 * does the work at intervals, in a chase even without a request. An order carries the version and
 * reinforcement flag it was given under, and the spawner gets a check that compares them with the
 * present state. Vehicles are booked as pending before they are asked for and taken off by a
 * callback, so a later update does not order them twice. Officers come through one coroutine at a
 * time.
 */
#include "game/wanted/police/police_resource_controller.h"

#include "game/core/diagnostics/crash_logger.h"
#include "game/wanted/police/police_unit_registry.h"
#include "game/wanted/wanted_runtime_state.h"

namespace wanted {

using engine::Ref;
using Units = std::vector<core::UnitSettings*>;

namespace {

bool ContainsUnit(const Units& units, const core::UnitSettings* unit) {
  return std::ranges::find(units, unit) != units.end();
}

// A boat that came in place of a car counts as that car.
bool MatchesResource(const WantedResource& resource, const npc::PoliceRider& rider) {
  // The driver has to be listed too: the right car with another driver does not fill the entry.
  if (!ContainsUnit(resource.secondaryUnits, rider.Driver().NpcSettings)) return false;
  if (rider.ResourceUnits().empty()) return ContainsUnit(resource.units, rider.GetTemplate());
  return std::ranges::any_of(rider.ResourceUnits(),
                             [&](auto* unit) { return ContainsUnit(resource.units, unit); });
}

int LimitOf(std::span<const WantedResource> resources) {
  int limit = 0;
  for (const WantedResource& resource : resources) limit += resource.count;
  return limit;
}

}  // namespace

PoliceResourceController::PoliceResourceController(const WantedSettings& settings,
                                                   const WantedRuntimeState& state,
                                                   const PoliceUnitRegistry& units, IPoliceSpawner& spawner)
    : _settings(settings), _runtimeState(state), _unitRegistry(units), _spawnController(spawner) {}

void PoliceResourceController::RequestUpdate() {
  _isReinforcementRequested = _isResourcesUpdateRequested = true;
  ++_resourcesUpdateVersion;
}

void PoliceResourceController::ReplaceReleased() {
  _isReinforcementRequested = _isResourcesUpdateRequested = true;
}

// Lowering the flags would not stop orders under way in a chase, where CanSpawnPolice passes
// without a request; the new version does.
void PoliceResourceController::CancelUpdate() {
  _isReinforcementRequested = _isResourcesUpdateRequested = false;
  ++_resourcesUpdateVersion;
}

// Once the pursuit has started and the chase is off, only a reinforcement order passes.
bool PoliceResourceController::CanSpawnPolice(Order order) const {
  return _runtimeState.IsWanted && order.version == _resourcesUpdateVersion &&
         (_runtimeState.IsChasing() || order.isReinforcement || !_runtimeState.HasActivePursuitStarted);
}

// Looks at the state anew at each call, and answers false once the controller is gone.
IPoliceSpawner::CanSpawn PoliceResourceController::CheckFor(Order order) {
  return [self = Ref(this), order] { return self && self->CanSpawnPolice(order); };
}

void PoliceResourceController::Update(float delta) {
  const Order order = CurrentOrder();
  // Read before anything is ordered: a request that a callback raises during this update must
  // survive it.
  const bool wasRequested = _isResourcesUpdateRequested;
  if (!CanSpawnPolice(order) || !_resourcesUpdateTimer.IsDue(_settings.resourcesUpdateRate, delta)) return;
  // Bookings of an older version are dropped here, and RemovePendingVehicle ignores their late
  // callbacks.
  if (std::exchange(_pendingVehiclesVersion, order.version) != order.version) _pendingVehiclesCounter.clear();

  // Before the pursuit has started only vehicles are ordered, and the officers count as complete.
  const bool hasOfficers =
      !(order.isReinforcement || _runtimeState.IsChasing()) || UpdatePedestrianResources();
  const bool hasVehicles = UpdateVehicleResources(order);
  if (hasOfficers && hasVehicles && wasRequested && order.version == _resourcesUpdateVersion) {
    _isReinforcementRequested = _isResourcesUpdateRequested = false;
  }
}

// --- officers ---

int PoliceResourceController::CountOfficers(std::span<const WantedResource> resources) const {
  return int(std::ranges::count_if(_unitRegistry.Pedestrians(), [&](const Officer& officer) {
    auto listsHim = [&](const WantedResource& resource) {
      return ContainsUnit(resource.units, officer->GetTemplate());
    };
    return !officer->IsDead() && std::ranges::any_of(resources, listsHim);
  }));
}

bool PoliceResourceController::UpdatePedestrianResources() {
  if (_spawningPedestrians) return false;
  const std::vector<WantedResource>& resources = _runtimeState.CurrentRule.npcList;
  // The limit holds for the whole list. If A wants 2 and has 3, and B wants 2 and has none, room
  // is 4 - 3 = 1, so B gets one officer.
  const int room = LimitOf(resources) - CountOfficers(resources);
  for (const WantedResource& resource : resources) {
    const int missing = resource.count - CountOfficers({&resource, 1});
    if (missing < 1) continue;
    // One group at a time.
    if (room > 0) SpawnPedestriansGroupAsync(this, resource, std::min(missing, room)).Forget();
    // Also false when there was no room, so the request stays open.
    return false;
  }
  return true;
}

// The entry is passed by value, since the rule may change while the coroutine waits.
engine::Task<> PoliceResourceController::SpawnPedestriansGroupAsync(Ref<PoliceResourceController> self,
                                                                    WantedResource resource, int count) {
  self->_spawningPedestrians = true;
  const IPoliceSpawner::CanSpawn canSpawn = self->CheckFor(self->CurrentOrder());
  try {
    // The check comes before self is used again: if the controller went away during the wait, the
    // loop ends here. A failed attempt uses up its turn, and a later update counts again.
    for (int i = 0; i < count && canSpawn(); ++i)
      co_await self->_spawnController.TrySpawnPedestrianAsync(resource, canSpawn);
  } catch (...) {
    // An exception must not skip the reset below, or no further group would ever start.
    core::CrashLogger::LogException(std::current_exception());
  }
  if (self) self->_spawningPedestrians = false;
}

// --- vehicles ---

std::span<const WantedResource> PoliceResourceController::GetVehicleResources() const {
  const WantedResource& boats = _settings.boats.waterResource;
  const std::vector<WantedResource>& listed = _runtimeState.CurrentRule.vehiclesList;
  if (listed.empty() && boats.count > 0 && !boats.units.empty() && _spawnController.IsPlayerOnWater())
    return {&boats, 1};
  return listed;
}

// A wreck still counts while its crew is on deck. Boats drop out of the count when boats are not
// called for, which makes room for cars.
bool PoliceResourceController::IsInChase(const npc::PoliceRider& rider) const {
  if (rider.IsDead() && !rider.HasCrewOnDeck()) return false;
  return !rider.IsBoat() || _spawnController.ShouldSpawnBoats();
}

int PoliceResourceController::CountVehicles(std::span<const WantedResource> resources) const {
  int count = int(std::ranges::count_if(_unitRegistry.Riders(), [&](const Rider& rider) {
    auto matches = [&](const WantedResource& resource) { return MatchesResource(resource, *rider); };
    return IsInChase(*rider) && std::ranges::any_of(resources, matches);
  }));
  // Bookings are found by the address of the entry, so callers must pass the original entries, not
  // copies.
  for (const WantedResource& resource : resources) {
    if (auto pending = _pendingVehiclesCounter.find(&resource); pending != _pendingVehiclesCounter.end())
      count += pending->second;
  }
  return count;
}

bool PoliceResourceController::UpdateVehicleResources(Order order) {
  const std::span<const WantedResource> resources = GetVehicleResources();
  int room = std::max(0, LimitOf(resources) - CountVehicles(resources));
  bool isComplete = true;
  for (const WantedResource& resource : resources) {
    const int missing = resource.count - CountVehicles({&resource, 1});
    if (missing < 1) continue;
    const int count = std::min(missing, room);
    // The group is ordered even if an earlier one fell short, because &= does not short-circuit.
    // With a count of 0 it orders nothing, and the comparison keeps the result false.
    isComplete &= SpawnVehiclesGroup(resource, count, order) && count == missing;
    room -= count;
  }
  return isComplete;
}

bool PoliceResourceController::SpawnVehiclesGroup(const WantedResource& resource, int count, Order order) {
  auto onComplete = [self = Ref(this), key = &resource, order] {
    if (self) self->RemovePendingVehicle(key, order);
  };
  bool areAllComing = true;
  for (int i = 0; i < count; ++i) {
    // Booked before the call, so that a callback from within it finds its entry.
    ++_pendingVehiclesCounter[&resource];
    if (_spawnController.TrySpawnVehicle(resource, CheckFor(order), onComplete)) continue;
    // Only an accepted order gets its callback from the spawner, so a refused one is taken off
    // here.
    onComplete();
    areAllComing = false;
  }
  return areAllComing;
}

void PoliceResourceController::RemovePendingVehicle(const WantedResource* resource, Order order) {
  auto pending = _pendingVehiclesCounter.find(resource);
  // The count goes down only if the version matches and the entry exists. Of three bookings, the
  // first two callbacks return here and the third goes on.
  if (order.version != _pendingVehiclesVersion || pending == _pendingVehiclesCounter.end() ||
      --pending->second > 0)
    return;
  _pendingVehiclesCounter.erase(pending);
  if (!_runtimeState.IsWanted) return;
  // Not all of them may have come: count again.
  _isResourcesUpdateRequested = true;
  _isReinforcementRequested |= order.isReinforcement;
}

}  // namespace wanted
