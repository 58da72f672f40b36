/*
 * Owns the lists of police units, one active and one reserve list each for officers on foot and
 * for riders, meaning a vehicle with its driver. Units move to the reserve when ReserveActiveUnits
 * is called and come back through RestoreReservedUnits when he is wanted and near.
 * ProcessBackground, UpdateDynamicRespawn and ReleaseStrandedBoats take units out for good and
 * return them to their pools. Events of single riders are passed on as events of the registry.
 */
#include "game/wanted/police/police_unit_registry.h"

#include "game/npc/brain/npc_brain.h"
#include "game/npc/units/human_actor_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/wanted/wanted_runtime_state.h"

namespace wanted {

using engine::Vec3;
using npc::PolicePedestrian;
using npc::PoliceRider;

namespace {

// Asks the condition once per unit, which matters as some conditions start time marks, and empties
// the list before the caller acts. The returned pointers keep the units alive meanwhile.
template <class Unit, class Condition>
std::vector<Unit> TakeIf(std::vector<Unit>& list, Condition condition) {
  std::vector<Unit> taken;
  for (const Unit& unit : list) {
    if (condition(*unit)) taken.push_back(unit);
  }
  for (const Unit& unit : taken) std::erase(list, unit);
  return taken;
}

template <class Unit>
void Restore(std::vector<Unit>& reserve, std::vector<Unit>& active, Vec3 center, float distance,
             const std::function<void(const Unit&)>& order) {
  // Units that cannot move or are too far away stay in the reserve; one exactly at the distance
  // comes back.
  auto isNear = [&](auto& unit) {
    return unit.CanMove() && Vec3::Distance(unit.GetPosition(), center) <= distance;
  };
  for (const Unit& unit : TakeIf(reserve, isNear)) {
    active.push_back(unit);
    if (order) order(unit);
  }
}

template <class Unit>
void Reserve(std::vector<Unit>& active, std::vector<Unit>& reserve,
             const std::function<void(const Unit&)>& order) {
  // The exchange empties the active list first, so an order that looks at it no longer finds these
  // units there.
  for (const Unit& unit : std::exchange(active, {})) {
    reserve.push_back(unit);
    unit->HideOnMap();
    // Also one who lies on the ground or swims just now: he would go on fighting once he is up.
    if (order && unit->IsActive()) order(unit);
  }
}

// Events carry a plain reference while the registry's listeners expect shared ownership. The rider
// must already belong to a shared_ptr, or shared_from_this throws.
Rider Shared(PoliceRider& rider) { return std::static_pointer_cast<PoliceRider>(rider.shared_from_this()); }

}  // namespace

// Losing a rider needs the full UnsubscribeRider, since a driver and event handlers hang on it;
// for an officer, removing his map icon is enough.
PoliceUnitRegistry::PoliceUnitRegistry(const WantedSettings& settings, const PoliceWorld& world)
    : _settings(settings),
      _world(world),
      _ridersObserver(world.cars, _riders, [this](PoliceRider& rider) { UnsubscribeRider(rider); }),
      _ridersReserveObserver(world.cars, _ridersReserve,
                             [this](PoliceRider& rider) { UnsubscribeRider(rider); }),
      _pedestriansObserver(world.officers, _pedestrians, &PolicePedestrian::HideOnMap),
      _pedestriansReserveObserver(world.officers, _pedestriansReserve, &PolicePedestrian::HideOnMap) {}

// Ends the listening but gives no unit back to a pool.
void PoliceUnitRegistry::Dispose() {
  _ridersObserver.Dispose();
  _ridersReserveObserver.Dispose();
  _pedestriansObserver.Dispose();
  _pedestriansReserveObserver.Dispose();
  for (const Rider& rider : AllRiders()) StopListening(*rider);
}

// Returns a copy, so a caller may change the lists while going through it.
std::vector<Rider> PoliceUnitRegistry::AllRiders() const {
  std::vector<Rider> all = _riders;
  all.insert(all.end(), _ridersReserve.begin(), _ridersReserve.end());
  return all;
}

bool PoliceUnitRegistry::HasBoats() const { return std::ranges::any_of(AllRiders(), &PoliceRider::IsBoat); }

// Counts in the active list; a rider in reserve gives -1.
int PoliceUnitRegistry::GetRiderIndex(const Rider& rider) const {
  auto found = std::ranges::find(_riders, rider);
  return found == _riders.end() ? -1 : int(found - _riders.begin());
}

// --- coming, and changing lists ---

bool PoliceUnitRegistry::IsOwnVehicle(const engine::Node* node) const {
  auto isIt = [node](const Rider& rider) {
    return rider->CarUnit() && rider->CarUnit()->Transform() == node;
  };
  return node && (std::ranges::any_of(_riders, isIt) || std::ranges::any_of(_ridersReserve, isIt));
}

void PoliceUnitRegistry::AddPedestrian(Officer pedestrian, bool isWanted) {
  // A colleague's car may knock him down, but neither that nor the tank's blast costs his life.
  pedestrian->HumanBotUnit()->Brain()->damageFilter = [units = engine::Ref(this)](engine::Node* attacker) {
    // True lets the damage count. Attackers that are no police vehicle count, and so does anything
    // once the registry is gone.
    return !units || !units->IsOwnVehicle(attacker);
  };
  GiveMapIcon(*pedestrian->HumanBotUnit()->Model());
  (isWanted ? _pedestrians : _pedestriansReserve).push_back(std::move(pedestrian));
}

void PoliceUnitRegistry::AddRider(Rider rider, bool isWanted) {
  GiveMapIcon(*rider->CarUnit()->Transform());
  Listen(*rider);
  (isWanted ? _riders : _ridersReserve).push_back(std::move(rider));
}

bool PoliceUnitRegistry::TryReplaceRider(const Rider& rider, Rider replacement) {
  std::vector<Rider>& list = ContainsRider(rider) ? _riders : _ridersReserve;
  auto found = std::ranges::find(list, rider);
  if (found == list.end()) return false;
  // Must come before the assignment below: the parameter may refer to the very list entry that is
  // overwritten. The replacement takes the same slot, so its index from GetRiderIndex stays the
  // same.
  StopListening(*rider);
  Listen(*replacement);
  *found = std::move(replacement);
  return true;
}

void PoliceUnitRegistry::RestoreReservedUnits(bool isWanted, const PoliceOrders& restore) {
  if (!isWanted) return;
  const Vec3 camera = _world.player.GetPosition();
  Restore(_pedestriansReserve, _pedestrians, camera, _settings.reserveRestoreDistance, restore.pedestrian);
  Restore(_ridersReserve, _riders, camera, _settings.reserveRestoreDistance, restore.rider);
}

void PoliceUnitRegistry::ReserveActiveUnits(const PoliceOrders& reserve) {
  Reserve(_pedestrians, _pedestriansReserve, reserve.pedestrian);
  Reserve(_riders, _ridersReserve, reserve.rider);
}

// --- going ---

template <class Unit, class Condition>
void PoliceUnitRegistry::ReleaseIf(std::vector<Unit>& list, Condition isDue) {
  // The units have left the list before Release runs, so callbacks raised by it do not meet them
  // there.
  for (const Unit& unit : TakeIf(list, isDue)) Release(*unit);
}

bool PoliceUnitRegistry::IsInView(Vec3 position, float front, float back) const {
  const player::PlayerHandler& player = _world.player;
  return scene::View::IsTargetInView(player.GetPosition(), player.GetDirection(), position, front, back);
}

template <class Role>
bool PoliceUnitRegistry::HasLainUnseen(Role& unit, float front, float back) const {
  if (!unit.IsDead()) return false;
  const float now = engine::TheClock().Time();
  npc::ITimeMark& dead = unit.GetDeadMark();
  // The first pass that finds the unit dead starts the clock and removes the map icon. With a
  // minDeadDuration of 10 s, a unit noticed at 100 s can go after 110 s, and then as soon as it is
  // out of view; being seen does not restart the clock.
  if (!dead.IsActive()) {
    dead.Activate(now);
    unit.HideOnMap();
    return false;
  }
  return dead.Duration(now) > _settings.minDeadDuration && !IsInView(unit.GetPosition(), front, back);
}

template <class Role>
bool PoliceUnitRegistry::HasWanderedOff(Role& unit) const {
  if (unit.IsDead()) return false;
  const float now = engine::TheClock().Time();
  npc::ITimeMark& unseen = unit.GetDirtyMark();
  // Unlike with the dead, one glance from the player resets the clock, so the unit has to stay out
  // of view without a break. Dead units are left to HasLainUnseen.
  if (IsInView(unit.GetPosition(), _settings.frontDirtyDistance, _settings.backDirtyDistance)) {
    unseen.Deactivate();
  } else {
    unseen.Activate(now);
  }
  return unseen.Duration(now) > _settings.minDirtyDuration;
}

void PoliceUnitRegistry::ProcessBackground(bool isWanted, const PoliceOrders& restore) {
  const float front = _settings.frontDeadDistanceClear, back = _settings.backDeadDistanceClear;
  for (auto* list : {&_pedestrians, &_pedestriansReserve}) {
    ReleaseIf(*list, [&](PolicePedestrian& officer) { return HasLainUnseen(officer, front, back); });
  }
  // The one that he has taken waits for him as far away as the town's cars do.
  if (auto* vehicle = _world.player.GetCurrentVehicle()) _playersVehicle = vehicle->GetVehicleGo();
  auto isDue = [&](PoliceRider& rider) {
    const npc::CarUnit* car = rider.CarUnit();
    // Keeps matching after he gets out, because _playersVehicle changes only when he sits in
    // another vehicle. A wreck gets the ordinary distances again.
    const bool isHis = car && !car->IsDead() && _playersVehicle && car->Transform() == _playersVehicle;
    // Asked before the crew on deck, so the clock of a dead rider runs even while his crew keeps
    // the boat from going.
    return HasLainUnseen(rider, isHis ? _settings.frontTakenDistanceClear : front,
                         isHis ? _settings.backTakenDistanceClear : back) &&
           !rider.HasCrewOnDeck();
  };
  for (auto* list : {&_riders, &_ridersReserve}) ReleaseIf(*list, isDue);
  // Comes before the reserve is cleared, so a unit near enough to return to the chase is not
  // released as one that wandered off.
  RestoreReservedUnits(isWanted, restore);
  auto hasWanderedOff = [this](auto& unit) { return HasWanderedOff(unit); };
  ReleaseIf(_pedestriansReserve, hasWanderedOff);
  ReleaseIf(_ridersReserve, hasWanderedOff);
}

bool PoliceUnitRegistry::UpdateDynamicRespawn(float now, const WantedRuntimeState& state) {
  // Due throughout a car chase, otherwise for a while after a new level: with a level-up at 200 s
  // and a dynamicRespawnTime of 30 s, up to and including 230 s.
  const bool isDue = state.IsCarChase || now <= state.LastLevelUpTime + state.CurrentRule.dynamicRespawnTime;
  if (!state.IsChasing() || !isDue) return false;
  const Vec3 player = _world.PlayerPosition();
  const size_t before = _riders.size();
  // Towards those ahead he races, and would see them vanish.
  auto isAhead = [&](Vec3 place) { return state.IsCarChase && IsInView(place, INFINITY, 0); };
  // Lets go of riders that have fallen far behind; true tells the caller that there is room for
  // new ones. Riders that cannot move are left in the list.
  ReleaseIf(_riders, [&](PoliceRider& rider) {
    return rider.CanMove() && !isAhead(rider.GetPosition()) &&
           Vec3::Distance(rider.GetPosition(), player) >= _settings.minDynamicRespawnDistance;
  });
  return _riders.size() < before;
}

void PoliceUnitRegistry::ReleaseStrandedBoats(bool isPlayerOnWater, float now) {
  if (isPlayerOnWater) {
    _lastPlayerOnWaterTime = now;
    return;
  }
  // With a delay of 20 s and the player last on water at 300 s, boats may go from 320 s on. Calls
  // made while he is on the water have to keep renewing that time.
  if (now - _lastPlayerOnWaterTime < _settings.boats.landDespawnDelay) return;
  for (auto* list : {&_riders, &_ridersReserve}) {
    ReleaseIf(*list, [this](PoliceRider& rider) {
      return rider.IsBoat() && !rider.HasCrewOnDeck() &&
             !IsInView(rider.GetPosition(), _settings.frontDirtyDistance, _settings.backDirtyDistance);
    });
  }
}

void PoliceUnitRegistry::Release(PolicePedestrian& pedestrian) {
  pedestrian.HideOnMap();
  _world.officers.Release(pedestrian.GetUnit());
}

void PoliceUnitRegistry::Release(PoliceRider& rider) {
  UnsubscribeRider(rider);
  _world.cars.Release(rider.GetUnit());
}

// Stops listening first, so nothing that the release raises is passed on as if the driver had left
// by himself. Also serves the observers, which is why the car is returned in Release and not here.
void PoliceUnitRegistry::UnsubscribeRider(PoliceRider& rider) {
  StopListening(rider);
  rider.Release();
  rider.HideOnMap();
  if (rider.HasBrainControl())
    _world.actors.Release(rider.Driver().Actor.Get());  // else he went when he got out
}

// --- what riders tell ---

void PoliceUnitRegistry::Listen(PoliceRider& rider) {
  rider.OnLeftCar.Add(this, &PoliceUnitRegistry::OnRiderLeftCar);
  rider.OnReachedDestination.Add(this, &PoliceUnitRegistry::OnRiderReachedDestination);
}

void PoliceUnitRegistry::StopListening(PoliceRider& rider) {
  rider.OnLeftCar.Remove(this, &PoliceUnitRegistry::OnRiderLeftCar);
  rider.OnReachedDestination.Remove(this, &PoliceUnitRegistry::OnRiderReachedDestination);
}

void PoliceUnitRegistry::OnRiderLeftCar(PoliceRider& rider) {
  // Removes itself before passing the event on, so a rider is reported once per Listen, even if
  // the handler makes him leave again.
  rider.OnLeftCar.Remove(this, &PoliceUnitRegistry::OnRiderLeftCar);
  RiderLeftCar(Shared(rider));
}

// Stays subscribed, as a rider can reach one destination after another.
void PoliceUnitRegistry::OnRiderReachedDestination(PoliceRider& rider) {
  RiderReachedDestination(Shared(rider));
}

}  // namespace wanted
