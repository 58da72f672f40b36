#pragma once
// The one place where units of one class are made, handed out, taken back and at last destroyed.
//
//   CarUnit* car = co_await spawnManager.Car.PoolAsync(settings, position, rotation);   // keep it by Ref
//   spawnManager.Car.Release(car);
//
// A unit whose settings name a `template` is there at once, and waits switched off for its next use when it is
// released. One from a `templateRef` is loaded, and destroyed by its release.

#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "game/npc/spawning/spawn_area_reservations.h"
#include "game/npc/units/i_unit.h"
#include "game/scene/objects/runtime_pool_cleanup.h"

namespace core {
class LocalAssetGOReferenceCreator;
}

namespace npc {

// All that does not depend on the units' class.
class AnyUnitManager : public engine::Tracked, public scene::IIdlePool {
 public:
  AnyUnitManager(const AnyUnitManager&) = delete;
  AnyUnitManager& operator=(const AnyUnitManager&) = delete;
  ~AnyUnitManager() override;

  SpawnAreaReservations& Areas() const { return *_areas; }

  // Nothing happens for none, or for a locked unit. One that is lent goes when its last Loan has ended. Otherwise the
  // event is raised, also a second time.
  void Release(IUnit* unit);
  void Release(int id) { Release(FindSpawned(id)); }
  void ReleaseSoon(IUnit& unit);  // in the next frame, if nobody has borrowed it again
  // One of them is released, but still lent: whoever came now in its place would be its double.
  bool IsAnyLeaving(const core::UnitSettings* kind) const;

  void ObserveIdle(float now) override;
  int TrimUnused(float idleBefore) override;

 protected:
  explicit AnyUnitManager(SpawnAreaReservations* areas);

  struct Request {
    core::UnitSettings* settings;
    engine::Vec3 position;
    engine::Quat rotation;
    engine::CancellationToken cancellation;
    bool ambient;
  };
  IUnit& TakeFromPool(const Request& request);
  engine::Task<IUnit*> Take(Request request);
  engine::Task<IUnit*> TakeAmbient(Request request);
  void ReleaseAmbient(std::span<const SpawnVolume> volumes, const std::function<bool(IUnit&)>& canRelease);
  IUnit* FindSpawned(int id) const;
  std::vector<IUnit*> SpawnedUnits() const;

 private:
  struct Entry;
  virtual std::unique_ptr<IUnit> MakeUnit() const = 0;
  virtual void PoolChanged(std::span<IUnit* const> pooled) = 0;
  virtual void RaiseSpawned(IUnit& unit) = 0;
  virtual void RaiseReleased(IUnit& unit) = 0;

  Entry* EntryOf(const IUnit& unit) const;
  void AnnouncePool();

  std::unique_ptr<SpawnAreaReservations> _ownAreas;
  SpawnAreaReservations* _areas;
  std::vector<std::unique_ptr<Entry>> _pooled, _loaded;  // in the order of their making
  // Loaded units after their release: listeners may still be inside a call on them.
  std::vector<std::unique_ptr<Entry>> _returned;
};

template <class T>
class UnitManager final : public AnyUnitManager {
 public:
  // Without reservations it has empty ones of its own.
  explicit UnitManager(SpawnAreaReservations* areas = nullptr) : AnyUnitManager(areas) {}

  engine::Event<T&> OnSpawnedEvent, OnReleasedEvent;

  // Every unit made from a `template`, spawned or not. A spawn may add to it: don't spawn while looping over it.
  const std::vector<T*>& All() const { return _all; }
  std::vector<T*> Spawned() const {
    std::vector<T*> spawned;
    for (IUnit* unit : SpawnedUnits()) spawned.push_back(static_cast<T*>(unit));
    return spawned;
  }
  T* GetInstanceById(int id) const { return static_cast<T*>(FindSpawned(id)); }  // only spawned ones

  // An ambient unit is one that ReleaseAmbientIn may clear away.
  T& PoolPrefab(core::UnitSettings* settings, engine::Vec3 position, const engine::Quat& rotation,
                bool ambient = false) {
    return static_cast<T&>(TakeFromPool({settings, position, rotation, {}, ambient}));
  }
  // Never null; fails as cancelled when the token is, or when the manager ends meanwhile.
  engine::Task<T*> PoolAsync(core::UnitSettings* settings, engine::Vec3 position,
                             const engine::Quat& rotation, engine::CancellationToken cancellation = {},
                             bool ambient = false) {
    return Typed(Take({settings, position, rotation, std::move(cancellation), ambient}));
  }
  // Null when the unit would stand in a reserved area.
  engine::Task<T*> PoolAmbientAsync(core::UnitSettings* settings, engine::Vec3 position,
                                    const engine::Quat& rotation,
                                    engine::CancellationToken cancellation = {}) {
    return Typed(TakeAmbient({settings, position, rotation, std::move(cancellation), true}));
  }
  void ReleaseAmbientIn(std::span<const SpawnVolume> volumes,
                        const std::function<bool(T&)>& canRelease = {}) {
    ReleaseAmbient(volumes, [&](IUnit& unit) { return !canRelease || canRelease(static_cast<T&>(unit)); });
  }

 private:
  static engine::Task<T*> Typed(engine::Task<IUnit*> taking) { co_return static_cast<T*>(co_await taking); }
  std::unique_ptr<IUnit> MakeUnit() const override { return std::make_unique<T>(); }
  void PoolChanged(std::span<IUnit* const> pooled) override {
    _all.clear();
    for (IUnit* unit : pooled) _all.push_back(static_cast<T*>(unit));
  }
  void RaiseSpawned(IUnit& unit) override { OnSpawnedEvent(static_cast<T&>(unit)); }
  void RaiseReleased(IUnit& unit) override { OnReleasedEvent(static_cast<T&>(unit)); }

  std::vector<T*> _all;
};

}  // namespace npc
