/*
 * Fills the spots of one group with units as the player comes near and hands them back once he is
 * far away. Init turns spots into slots; passes then look after busy slots and choose free ones to
 * fill. A spawn runs asynchronously: the slot is locked while a unit is fetched from the pool,
 * busy once it has it, and one or more frames later the role is prepared and the behaviours
 * applied. Release runs the other way, clearing the slot before the manager gets the unit. Code
 * that resumes after a wait must check that the observer and the unit are still there.
 */
#include "game/npc/spawning/groups/observer.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/time/coroutine_handler.h"
#include "game/npc/roles/static_roles.h"
#include "game/npc/spawning/groups/unit_behaviours.h"
#include "game/npc/spawning/pooled_choice.h"
#include "game/npc/spawning/rest_height.h"
#include "game/npc/spawning/spawn_settings.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/npc/units/unit_data.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"

namespace npc {

using core::UnitSettings;
using engine::Vec3;

namespace {

float Now() { return engine::TheClock().Time(); }

// Fisher-Yates from the back: entry i changes places with one of 0 to i, itself included.
template <class T>
void Shuffle(std::vector<T>& list) {
  for (int i = int(list.size()) - 1; i > 0; --i) {
    std::swap(list[size_t(i)], list[size_t(engine::TheRandom().Range(0, i + 1))]);
  }
}

}  // namespace

template <class Unit, class Role>
Observer<Unit, Role>::Observer(IGroup& group, const SpawnerSetup<Unit>& setup)
    : _group(group),
      _setup(setup),
      _name(group.GetName()),
      _position(group.GetPosition()),
      _unitUsedName(setup.conditions.loadUsage(_name)) {
  // Heard from construction until Dispose, so that a unit released by others also leaves its slot.
  setup.manager.OnReleasedEvent.Add(this, &Observer::OnExternallyReleased);
}

// Makes one slot per spot, with the behaviours that belong to its unit data. Pending entries and
// running spawns later point at these slots, so they must stay where they are. The settings come
// last, because the fallback variants are read from the slots.
template <class Unit, class Role>
void Observer<Unit, Role>::Init() {
  const std::vector<UnitBehaviour*> behaviours = _group->GetBehaviours();
  for (UnitData* spot : _group->GetUnits()) {
    OwnSlot& slot = _slots.emplace_back();
    slot.pose = {spot->GetNode().Position(), spot->GetNode().Rotation()};
    slot.originalTemplate = slot.currentTemplate = spot->Settings();
    for (UnitBehaviour* behaviour : behaviours) {
      if (behaviour->GetUnitData() == spot) slot.behaviours.emplace_back(behaviour);
    }
  }
  RefreshSettings();
}

template <class Unit, class Role>
void Observer<Unit, Role>::Dispose() {
  _setup.manager.OnReleasedEvent.Remove(this, &Observer::OnExternallyReleased);
}

template <class Unit, class Role>
void Observer<Unit, Role>::Starting() {
  if (_group->IsDebug()) engine::log::Info("Retain {}", _name);
  for (OwnSlot& slot : _slots) {
    if (!slot.role.GetUnit()) continue;
    // Marked busy before the role is prepared, so that later passes look after the unit like one
    // spawned here. Units that are not retained go back to the manager.
    if (_group->RetainStartingUnits()) slot.busy = true;
    PrepareRole(slot);
    if (!_group->RetainStartingUnits()) ReleaseSlot(slot);
  }
}

template <class Unit, class Role>
std::vector<Unit*> Observer<Unit, Role>::GetSpawnedUnits() const {
  std::vector<Unit*> units;
  for (const OwnSlot& slot : _slots) {
    if (Unit* unit = slot.role.GetConcreteUnit(); unit && unit->IsSpawned()) units.push_back(unit);
  }
  return units;
}

// --- which units the group shows ---

template <class Unit, class Role>
void Observer<Unit, Role>::RefreshSettings() {
  // Randomize beats SpawnNextUnused, and the latter needs at least one variant, since
  // ChooseNextUnused indexes the list and takes a modulo by its size.
  _rules = EffectiveSettings(*_group, _setup.conditions);
  _rules.SpawnNextUnused = _rules.SpawnNextUnused && !_rules.Randomize && !_rules.Variants.empty();
  if (_rules.SpawnNextUnused) return ChooseNextUnused();
  if (!_rules.Randomize) return;
  _variants.clear();
  for (UnitSettings* variant : _rules.Variants) _variants.push_back({variant, variant});
  if (!_variants.empty()) return;
  // With no variants named, the spots' own templates are the pool to draw from, which keeps Fill
  // from taking a modulo by zero.
  for (const OwnSlot& slot : _slots) _variants.push_back({slot.currentTemplate, slot.currentTemplate});
}

// Shows the variant whose name was saved and saves its successor for the next time. With A, B and
// C, a saved B shows B and stores C; a saved C wraps round and stores A. An unknown name shows A.
template <class Unit, class Role>
void Observer<Unit, Role>::ChooseNextUnused() {
  const std::vector<UnitSettings*>& all = _rules.Variants;
  size_t chosen = 0;
  for (size_t i = 0; i < all.size(); ++i) {
    if (all[i]->Key() == _unitUsedName) chosen = i;
  }
  _variants = {{all[chosen], all[chosen]}};
  _setup.conditions.storeUsage(_name, all[(chosen + 1) % all.size()]->Key());
}

// A car that the player has used is there again on his next visit.
template <class Unit, class Role>
void Observer<Unit, Role>::WatchUsage(Unit& unit, bool watch) {
  if constexpr (std::is_same_v<Unit, CarUnit>) {
    vehicles::IEnterableVehicle* seat = unit.EnterableVehicle();
    if (!seat) return;
    // Removed first even when watching starts, so that a second call doesn't subscribe twice.
    seat->OnEnter.Remove(this, &Observer::SaveCarUsage);
    if (watch && _rules.SpawnNextUnused) seat->OnEnter.Add(this, &Observer::SaveCarUsage);
  }
}

// Writes back the name that was loaded at construction, over the successor stored by
// ChooseNextUnused.
template <class Unit, class Role>
void Observer<Unit, Role>::SaveCarUsage() {
  _setup.conditions.storeUsage(_name, _unitUsedName);
}

// Busy slots are emptied without a new spawn; a later pass fills them with the replacement.
template <class Unit, class Role>
void Observer<Unit, Role>::ReplaceTemplate(UnitSettings* old, UnitSettings* replacement) {
  Replace(old, replacement, false);
}

template <class Unit, class Role>
void Observer<Unit, Role>::ReplaceTemplateWithRespawn(UnitSettings* old, UnitSettings* replacement) {
  if (_group->IsDebug()) engine::log::Info("[Observer] {} Replacing template: {}", _name, old->Key());
  Replace(old, replacement, true);
}

template <class Unit, class Role>
void Observer<Unit, Role>::Replace(UnitSettings* old, UnitSettings* replacement, bool respawn) {
  // Matching is by the original, not the current template, so after A became B a further change is
  // again asked for with A.
  for (Variant& variant : _variants) {
    if (variant.original == old) variant.current = replacement;
  }
  for (OwnSlot& slot : _slots) {
    if (slot.originalTemplate != old) continue;
    slot.currentTemplate = replacement;
    if (!slot.busy) continue;
    const Unit* unit = slot.role.GetConcreteUnit();
    // The pose is read before the release, which parts the slot from its unit. A moved unit is
    // thus replaced where it is now.
    engine::Pose pose = unit ? engine::Pose{unit->Position(), unit->Rotation()} : slot.pose;
    ReleaseSlot(slot);
    // Does nothing if the slot is still busy, as it is when ReleaseSlot left a lent unit in place.
    if (respawn) SpawnInPosition(slot, replacement, pose);
  }
}

// --- passes ---

template <class Unit, class Role>
void Observer<Unit, Role>::Update(Vec3 current, Vec3 future) {
  Pass(current, future, Checks::Standard);
}

// The same position serves as current and future, as there is no movement to look ahead on.
template <class Unit, class Role>
void Observer<Unit, Role>::OnPlayerTeleported(Vec3 playerPosition) {
  Pass(playerPosition, playerPosition, Checks::Teleport);
}

template <class Unit, class Role>
void Observer<Unit, Role>::OnDayPeriodChanged(Vec3 current, Vec3 future) {
  // Uses the relaxed teleport check, so that units of the new period may appear although the
  // player is close or moving away.
  if (_rules.UseDayPeriod) Pass(current, future, Checks::Teleport);
}

// Looks after the busy slots that InternalUpdate skips because their time isn't up yet, so random
// groups can lose units sooner. It fills nothing.
template <class Unit, class Role>
void Observer<Unit, Role>::ThinOut(Vec3 current, Vec3 future) {
  if (!_rules.Randomize || !_group || !_group->IsGroupActive()) return;
  try {
    for (OwnSlot& slot : _slots) {
      if (slot.busy && Now() < slot.cooldownTime) UpdateBusySlot(slot, current, future);
    }
  } catch (...) {
    core::CrashLogger::LogException(std::current_exception());
  }
}

// An exception ends the pass of this group and is logged, without reaching the caller.
template <class Unit, class Role>
void Observer<Unit, Role>::Pass(Vec3 current, Vec3 future, Checks checks) {
  try {
    InternalUpdate(current, future, checks);
  } catch (...) {
    core::CrashLogger::LogException(std::current_exception());
  }
}

template <class Unit, class Role>
void Observer<Unit, Role>::InternalUpdate(Vec3 current, Vec3 future, Checks checks) {
  if (!_group || !_group->IsGroupActive()) return;
  Trace("Internal Update");
  std::vector<OwnSlot*> free;
  for (OwnSlot& slot : _slots) {
    if (Now() < slot.cooldownTime) continue;
    if (slot.busy) {
      // A slot emptied here isn't added to `free`, so it is filled in a later pass at the
      // earliest.
      UpdateBusySlot(slot, current, future);
    } else if (!slot.locked) {
      free.push_back(&slot);
    }
  }
  // Slots that are busy, locked or cooling down all count against MaxCount. With 6 slots, 4 of
  // them free, and a MaxCount of 3, 2 are occupied and 1 is wanted.
  int occupied = int(_slots.size() - free.size());
  int wanted = std::min(_rules.MaxCount - occupied, int(free.size()));
  if (wanted > 0 && IsInReach(current, future, checks)) Fill(free, wanted);
}

template <class Unit, class Role>
bool Observer<Unit, Role>::IsInReach(Vec3 current, Vec3 future, Checks checks) const {
  float distance = Vec3::Distance(_position, current);
  if (distance > _setup.settings.maxDistance) return false;
  if (checks == Checks::Teleport) return true;
  // A normal pass wants the player inside the ring and not moving away. With limits of 50 and 100
  // m, a group 80 m off fills if the future distance is at most 80, while one at 30 m doesn't.
  return distance >= _setup.settings.minDistance && Vec3::Distance(_position, future) <= distance;
}

template <class Unit, class Role>
bool Observer<Unit, Role>::IsWrongPeriod() const {
  return _rules.UseDayPeriod && _setup.conditions.dayPeriod() != _rules.DayPeriod;
}

// Asks whether a spawned vehicle of the manager, from whatever group, has its root in a box round
// the spot. The offset is turned into the spot's own axes first: 4 m ahead is taken, 2 m to the
// side is free.
template <class Unit, class Role>
bool Observer<Unit, Role>::IsTaken(const engine::Pose& spot) const {
  if constexpr (!std::is_same_v<Unit, CarUnit>) return false;
  constexpr float kBeside = 1.6f, kAhead = 4.2f, kAbove = 3;  // m
  return std::ranges::any_of(_setup.manager.Spawned(), [&](const Unit* unit) {
    const Vec3 at = spot.rotation.Inverse() * (unit->Position() - spot.position);
    return std::fabs(at.x) < kBeside && std::fabs(at.z) < kAhead && std::fabs(at.y) < kAbove;
  });
}

template <class Unit, class Role>
void Observer<Unit, Role>::Fill(std::vector<OwnSlot*>& free, int count) {
  Shuffle(free);
  if (_rules.Randomize) {
    Shuffle(_variants);
    // Variants at hand move to the front, still shuffled among themselves, because the loop below
    // takes them from the front.
    std::ranges::stable_partition(_variants, [this](const Variant& variant) {
      return StockOf(variant.current, _setup.manager).IsAtHand();
    });
  }
  for (size_t i = 0; i < size_t(count); ++i) {
    OwnSlot& slot = *free[i];
    bool unlucky = _rules.SpawnChance < 1 && engine::TheRandom().Value() > _rules.SpawnChance;
    if (unlucky || IsWrongPeriod() || IsTaken(slot.pose)) {
      // A refused slot cools down too, or the chance would be drawn again in the next pass. It
      // uses up one of the wanted slots, so a pass may fill fewer.
      slot.cooldownTime = Now() + _setup.settings.cooldown;
      continue;
    }
    // Set before the spawn begins; until then InternalUpdate leaves the slot alone, even once it
    // is busy.
    slot.cooldownTime = Now() + LockedSpawnTime;
    bool varies = _rules.Randomize || _rules.SpawnNextUnused;
    // Three slots and two variants give 0, 1, 0. With SpawnNextUnused the list holds one variant,
    // which all of them get.
    UnitSettings* settings = varies ? _variants[i % _variants.size()].current : slot.currentTemplate;
    // The spot lies as high as the root of its own kind; a garage may keep a robot there.
    engine::Pose pose = slot.pose;
    // A unit resting at 0.9 m on a spot made for one at 0.5 m is lifted by 0.4 m.
    pose.position.y += RestHeightOf(settings) - RestHeightOf(slot.originalTemplate);
    SpawnInPosition(slot, settings, pose);
  }
}

template <class Unit, class Role>
void Observer<Unit, Role>::UpdateBusySlot(OwnSlot& slot, Vec3 current, Vec3 future) {
  const StaticSpawnerSettings& settings = _setup.settings;
  const Unit* unit = slot.role.GetConcreteUnit();
  // These releases set no cooldown and don't wait for the minimum lifetime.
  if (!unit || IsWrongPeriod()) return ReleaseSlot(slot);

  Vec3 position = unit->Position();
  // Height doesn't count here, unlike in the distances below. The unit stays in its slot and is
  // merely put to rest.
  if ((position - current).Flat().Length() >= settings.deactivationDistance) {
    slot.role.Deactivate();
  } else {
    slot.role.Activate();
  }
  if (slot.role.GetLifeTime() < settings.minLifeTime) return;
  float distance = Vec3::Distance(current, position);
  // A unit is kept while the player is heading towards it, even beyond the maximum distance.
  bool approached = distance > Vec3::Distance(future, position);
  if (approached || distance < settings.maxDistance) return;

  // A unit that ended up far from its group holds the slot back for a while; one still near home
  // leaves it ready for the next pass.
  bool carriedOff = Vec3::Distance(position, _position) > settings.minCooldownDistance;
  if (carriedOff) slot.cooldownTime = Now() + settings.cooldown;
  ReleaseSlot(slot);
}

// --- a slot gets a unit ---

template <class Unit, class Role>
void Observer<Unit, Role>::OnFeatureUnlocked(core::ProfileLevelingUnlockableFeature feature) {
  // Walks over a copy, because SpawnInPosition erases from the list and may add to it again.
  for (const Pending& pending : std::vector(_pendingUnits)) {
    if (pending.settings->FeatureRequired() != feature) continue;
    SpawnInPosition(*pending.slot, pending.settings, pending.slot->pose);
  }
}

template <class Unit, class Role>
bool Observer<Unit, Role>::IsAllowed(UnitSettings* settings) const {
  // Without a `canSpawn` rule, everything is allowed.
  return !_setup.canSpawn || _setup.canSpawn(*_group, settings);
}

template <class Unit, class Role>
void Observer<Unit, Role>::SpawnInPosition(OwnSlot& slot, UnitSettings* settings, const engine::Pose& pose) {
  // Taken off the list first, so that a repeated request for the same slot and unit is not queued
  // twice.
  std::erase(_pendingUnits, Pending{&slot, settings});
  // A second unit on the spot would push the first out of the slot, and nobody would ever release that one.
  if (slot.busy || slot.locked || !IsAllowed(settings)) return;
  if (!settings) throw engine::ContentError("A spot of the group \"" + _name + "\" names no unit.");
  // A unit behind a locked feature waits in the list until OnFeatureUnlocked asks for it again.
  if (!_setup.conditions.isUnlocked(settings->FeatureRequired()))
    return _pendingUnits.push_back({&slot, settings});

  // Locked before the spawn starts, so that no second request for this slot gets through while the
  // pool is working.
  slot.locked = true;
  engine::Task<> spawning = Spawn(slot, settings, pose);
  spawning.Then([self = engine::Ref(this), &slot] {
    // The slot belongs to the observer and may be touched only while that still exists.
    if (self) slot.locked = false;
  });
  SpawnTasks::Observe(spawning);
}

// The pose is taken by value, as the caller's may be gone when this resumes.
template <class Unit, class Role>
engine::Task<> Observer<Unit, Role>::Spawn(OwnSlot& slot, UnitSettings* settings, engine::Pose pose) {
  engine::Ref self(this);
  // Fetched before the wait, so that the unit can be given back even if the observer has gone
  // meanwhile.
  UnitManager<Unit>& manager = _setup.manager;
  engine::Task<Unit*> pooling = _setup.ambient
                                    ? manager.PoolAmbientAsync(settings, pose.position, pose.rotation)
                                    : manager.PoolAsync(settings, pose.position, pose.rotation);
  Unit* unit = co_await pooling;
  if (!unit) co_return;
  // Permission is asked again, because it may have changed while the unit was on its way.
  if (!self || !IsAllowed(settings)) co_return manager.Release(unit);

  slot.role.Init(*unit);
  // Set while the slot is still locked, so it doesn't look free in between.
  slot.busy = true;
  if (_setup.dress) _setup.dress(*unit);
  if constexpr (std::is_base_of_v<ISpawnActivatable, Unit>) unit->OnSpawnedFromStaticSpawner();
  _setup.coroutines.StartCoroutine(SpawnInit(self, slot));
}

// Finishes a spawn after a frame. The slot may have been emptied or given another unit by then, so
// the unit is compared with the one now in the role before it is prepared.
template <class Unit, class Role>
engine::Routine Observer<Unit, Role>::SpawnInit(engine::Ref<Observer> self, OwnSlot& slot) {
  co_yield engine::Wait::Frame();
  if (!self || !slot.busy) co_return;
  engine::Ref<Unit> unit = slot.role.GetConcreteUnit();
  if constexpr (std::is_same_v<Unit, HumanBotUnit>) {
    // A new brain takes a moment to wake, and would miss its idle and its route.
    while (unit && unit->IsSpawned() && !unit->IsInitialized()) co_yield engine::Wait::Frame();
  }
  if (!self || !unit || unit != slot.role.GetConcreteUnit()) co_return;
  self->PrepareRole(slot);
  slot.role.Activate();
  self->WatchUsage(*unit, true);
}

template <class Unit, class Role>
void Observer<Unit, Role>::PrepareRole(OwnSlot& slot) {
  // The role is prepared before the group's behaviours are applied to its unit.
  slot.role.Prepare();
  for (auto& behaviour : slot.behaviours) {
    if (behaviour) behaviour->ApplyBehaviour(*slot.role.GetUnit());
  }
}

// --- and loses it ---

template <class Unit, class Role>
void Observer<Unit, Role>::ReleaseSlot(OwnSlot& slot) {
  Unit* unit = slot.role.GetConcreteUnit();
  // A lent unit stays in its slot, which remains busy, so callers can't count on an empty slot
  // afterwards.
  if (unit && unit->IsLent()) return;
  // Cleared before the manager releases the unit, so OnExternallyReleased finds no busy slot for
  // it and doesn't clear twice.
  ClearSlot(slot);
  _setup.manager.Release(unit);  // a locked one lives on with whoever locked it
}

template <class Unit, class Role>
void Observer<Unit, Role>::ClearSlot(OwnSlot& slot) {
  Trace("clearSlot");
  // Unsubscribed while the role still knows its unit.
  if (Unit* unit = slot.role.GetConcreteUnit()) WatchUsage(*unit, false);
  // Undoes a Deactivate from a distant player, so that the unit isn't handed on asleep.
  slot.role.Activate();
  slot.busy = false;
  slot.role.Dispose();
}

template <class Unit, class Role>
void Observer<Unit, Role>::OnExternallyReleased(Unit& unit) {
  for (OwnSlot& slot : _slots) {
    // Clears without calling Release, which has already happened elsewhere. The busy test keeps
    // empty slots out of the comparison.
    if (slot.busy && slot.role.GetUnitID() == unit.ID()) return ClearSlot(slot);
  }
}

template <class Unit, class Role>
void Observer<Unit, Role>::Trace(const char* what) const {
  if (_group && _group->IsDebug()) engine::log::Info("[Observer] {} {}", _name, what);
}

// The member templates are defined in this .cpp, so a new pair of unit and role needs its own line
// here, or it won't link.
template class Observer<CarUnit, StaticVehicle>;
template class Observer<HumanBotUnit, StaticPedestrian>;
template class Observer<HumanBotUnit, StaticGangster>;

}  // namespace npc
