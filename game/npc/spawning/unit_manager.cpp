/*
 * Keeps two lists of units: pooled ones, which are switched off and handed out again, and loaded
 * ones, which end with their release. A request is served from the first idle unit of the same
 * settings, or by making one, and the typed subclass is told of spawns, releases and changes of
 * the pool. Releasing is put off for locked or lent units. ObserveIdle has to be called now and
 * then: it destroys returned loaded units and trims pooled ones that have waited too long.
 */
#include "game/npc/spawning/unit_manager.h"

#include <algorithm>
#include <optional>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/core/assets/instantiate.h"
#include "game/core/assets/local_asset_go_reference_creator.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/spawning/unit_volume.h"
#include "game/npc/units/unit_data.h"

namespace npc {

using engine::Node;
using engine::Ref;
using engine::Task;

// Owns a unit together with what the manager knows of it. The lists hold entries by pointer, so an
// entry keeps its address when a list grows or the entry moves to another list.
struct AnyUnitManager::Entry {
  std::unique_ptr<IUnit> unit;
  std::unique_ptr<core::LocalAssetGOReferenceCreator> loader;  // of a loaded unit
  bool ambient = false;
  // Empty while the unit is in use. Release or ObserveIdle sets it, and a later release doesn't
  // push it forward.
  std::optional<float> idleSince;  // real time

  ~Entry() {
    if (unit) unit->EndLife();
  }
};

namespace {

// The oldest units are handed out first, so one that has waited for so many seconds is left over from a rare crowd or a
// far district. If it stayed, a pool would climb from record to record all evening.
constexpr float kSurplusAfter = 300;

bool IsProtected(const IUnit& unit) { return unit.IsReleaseLocked() || unit.IsLent(); }
// A locked or lent unit counts as in use even when it isn't spawned, so trimming cannot destroy it
// under its holder.
bool IsInUse(const IUnit& unit) { return unit.IsSpawned() || IsProtected(unit); }

// Several kinds of unit may share one template, so the template cannot know which it has become.
void Label(Node& object, core::UnitSettings* settings) {
  UnitData* data = object.GetComponent<UnitData>();
  (data ? *data : object.AddComponent<UnitData>()).settings = settings;
}

}  // namespace

AnyUnitManager::AnyUnitManager(SpawnAreaReservations* areas)
    : _ownAreas(areas ? nullptr : std::make_unique<SpawnAreaReservations>()),
      _areas(areas ? areas : _ownAreas.get()) {
  scene::RuntimePoolCleanup::Register(*this);
}

AnyUnitManager::~AnyUnitManager() { EndLife(); }

IUnit& AnyUnitManager::TakeFromPool(const Request& request) {
  auto idle = std::ranges::find_if(_pooled, [&](const auto& entry) {
    const IUnit& unit = *entry->unit;
    // A unit whose object has been destroyed elsewhere is passed over; it cannot be respawned.
    return unit.Template() == request.settings && !unit.IsSpawned() && unit.GetGameObject();
  });
  Entry* entry = idle == _pooled.end() ? nullptr : idle->get();
  if (entry) {
    // Release fills in the time only when it is empty, so an old one left here would make the unit
    // look idle since its previous wait.
    entry->idleSince.reset();
    entry->unit->Respawn(request.position, request.rotation);
  } else {
    auto* source = engine::TheContent().Find<engine::Template>(request.settings->Template().key);
    if (!source) throw engine::ContentError("The unit \"" + request.settings->Key() + "\" has no template.");
    auto made = std::make_unique<Entry>();
    made->unit = MakeUnit();
    made->unit->_manager = this;
    made->unit->SetTemplate(request.settings);
    Node& object = core::Instantiate(*source, {.pose = {request.position, request.rotation}});
    Label(object, request.settings);
    made->unit->Init(object);
    // Joins the pool only after Init, so a failure on the way leaves no half-made unit behind.
    entry = _pooled.emplace_back(std::move(made)).get();
    // Before the spawn event, so that its listeners already find the unit in All.
    AnnouncePool();
  }
  // Set anew at each use: a crate once ambient may now be needed, and the other way round.
  entry->ambient = request.ambient;
  RaiseSpawned(*entry->unit);
  return *entry->unit;
}

// The request is taken by value because the coroutine reads it after the load, when the caller's
// own may be gone.
Task<IUnit*> AnyUnitManager::Take(Request request) {
  if (!request.settings) throw engine::ArgumentError("A unit was asked for without its settings.");
  request.cancellation.ThrowIfCancelled();
  if (!request.settings->TemplateRef().IsValid()) co_return &TakeFromPool(request);

  Ref<AnyUnitManager> self(this);
  auto entry = std::make_unique<Entry>();
  entry->unit = MakeUnit();
  entry->unit->_manager = this;
  entry->unit->SetTemplate(request.settings);
  entry->loader = std::make_unique<core::LocalAssetGOReferenceCreator>(request.settings->TemplateRef());
  entry->ambient = request.ambient;
  try {
    // Until the load is done the entry belongs to this coroutine alone, so no search finds the
    // unit. The manager may end or the token be cancelled meanwhile; both are looked at before the
    // unit is set up.
    Node* object = co_await entry->loader->InstantiateAsync({.pose = {request.position, request.rotation}});
    if (!self) throw engine::Cancelled();
    request.cancellation.ThrowIfCancelled();
    Label(*object, request.settings);
    entry->unit->Init(*object);
  } catch (...) {
    // Also reached when the object exists already but is no longer wanted.
    entry->loader->Release();
    throw;
  }
  IUnit& unit = *_loaded.emplace_back(std::move(entry))->unit;
  RaiseSpawned(unit);
  co_return &unit;
}

Task<IUnit*> AnyUnitManager::TakeAmbient(Request request) {
  Ref<AnyUnitManager> self(this);
  if (_areas->HasReservations()) {
    // The first check uses the box the unit would fill, before anything is made. A box that cannot
    // be found counts as a refusal, here and below.
    auto planned = co_await SpawnVolume::LoadAsync(request.settings, request.position, request.rotation, 0);
    if (!self || request.cancellation.IsCancelled() || !planned || _areas->Overlaps(*planned))
      co_return nullptr;
  }
  IUnit* unit = co_await Take(request);
  // A listener of the spawn event may have released it at once.
  if (!unit->IsSpawned()) co_return nullptr;
  // Somebody may have reserved the place meanwhile.
  if (_areas->HasReservations()) {
    auto actual = VolumeOf(*unit);
    if (!actual || _areas->Overlaps(*actual)) {
      Release(unit);
      co_return nullptr;
    }
  }
  co_return unit;
}

void AnyUnitManager::Release(IUnit* unit) {
  if (!unit) return;
  // Noted before the return below, so that ReleaseSoon knows, once the loan is over, that a
  // release was asked for. A lock wipes the wish.
  unit->_isWantedBack = unit->IsLent() && !unit->IsReleaseLocked();
  if (IsProtected(*unit)) return;
  if (Entry* entry = EntryOf(*unit)) entry->ambient = false;
  unit->Release();

  // Looked up again: the unit's listeners may have released it too.
  if (Entry* entry = EntryOf(*unit); entry && entry->loader) {
    entry->loader->Release();
    auto place = std::ranges::find(_loaded, entry, &std::unique_ptr<Entry>::get);
    // Moved rather than destroyed, as the event below still hands out the unit.
    _returned.push_back(std::move(*place));
    _loaded.erase(place);
  } else if (entry && !unit->IsSpawned() && !entry->idleSince) {
    entry->idleSince = float(engine::TheClock().RealTime());
  }
  RaiseReleased(*unit);
}

// Not at once: the borrower may be half gone, and what he listens to would reach him.
void AnyUnitManager::ReleaseSoon(IUnit& unit) {
  // The lambda captures nothing, since it is gone before the next frame; its arguments live on in
  // the coroutine.
  [](Ref<AnyUnitManager> self, Ref<IUnit> unit) -> Task<> {
    co_await engine::NextFrame();
    if (self && unit && unit->_isWantedBack) self->Release(unit.Get());
  }(this, unit)
                                                       .Forget();
}

bool AnyUnitManager::IsAnyLeaving(const core::UnitSettings* kind) const {
  return std::ranges::any_of(SpawnedUnits(), [kind](const IUnit* unit) {
    // A dead unit is no double of a newcomer, so it doesn't count.
    return unit->_isWantedBack && unit->Template() == kind && !unit->IsDead();
  });
}

void AnyUnitManager::ReleaseAmbient(std::span<const SpawnVolume> volumes,
                                    const std::function<bool(IUnit&)>& canRelease) {
  std::vector<IUnit*> ambient = SpawnedUnits();
  std::erase_if(ambient, [this](IUnit* unit) { return !EntryOf(*unit)->ambient; });
  for (IUnit* unit : ambient) {
    // Asked again because releasing one unit may have made a listener release others in this list.
    if (!unit->IsSpawned() || IsProtected(*unit) || !canRelease(*unit)) continue;
    auto own = VolumeOf(*unit);
    if (own &&
        std::ranges::any_of(volumes, [&](const SpawnVolume& volume) { return volume.Overlaps(*own); })) {
      Release(unit);
    }
  }
}

void AnyUnitManager::ObserveIdle(float now) {
  // Loaded units released since the last call are destroyed here, so this must not be called from
  // within a call on one of them.
  _returned.clear();
  for (auto& entry : _pooled) {
    if (IsInUse(*entry->unit)) {
      entry->idleSince.reset();
    } else if (!entry->idleSince) {
      // Catches units that became idle without a release that set the time, such as one whose lock
      // has ended.
      entry->idleSince = now;
    }
  }
  // At 360 seconds the limit is 60: a unit idle since 60 goes, one idle since 61 stays.
  TrimUnused(now - kSurplusAfter);
}

int AnyUnitManager::TrimUnused(float idleBefore) {
  size_t trimmed = std::erase_if(_pooled, [&](const auto& entry) {
    if (IsInUse(*entry->unit) || !entry->idleSince || *entry->idleSince > idleBefore) return false;
    Node* object = entry->unit->GetGameObject();
    // An object that is still switched on is left alone, even if its unit counts as idle.
    if (object && object->IsActiveSelf()) return false;
    if (object) object->Destroy();
    return true;
  });
  // The subclass holds plain pointers to the pooled units and must drop those just destroyed.
  if (trimmed > 0) AnnouncePool();
  return int(trimmed);
}

IUnit* AnyUnitManager::FindSpawned(int id) const {
  for (auto* entries : {&_pooled, &_loaded}) {
    for (auto& entry : *entries) {
      if (entry->unit->IsSpawned() && entry->unit->ID() == id) return entry->unit.get();
    }
  }
  return nullptr;
}

std::vector<IUnit*> AnyUnitManager::SpawnedUnits() const {
  std::vector<IUnit*> spawned;
  for (auto* entries : {&_pooled, &_loaded}) {
    for (auto& entry : *entries) {
      if (entry->unit->IsSpawned()) spawned.push_back(entry->unit.get());
    }
  }
  return spawned;
}

// Null for a loaded unit that has been returned, so releasing it again raises the event but moves
// nothing.
AnyUnitManager::Entry* AnyUnitManager::EntryOf(const IUnit& unit) const {
  for (auto* entries : {&_pooled, &_loaded}) {
    for (auto& entry : *entries) {
      if (entry->unit.get() == &unit) return entry.get();
    }
  }
  return nullptr;
}

void AnyUnitManager::AnnouncePool() {
  std::vector<IUnit*> units;
  for (auto& entry : _pooled) units.push_back(entry->unit.get());
  PoolChanged(units);
}

}  // namespace npc
