#pragma once
// A unit wraps one object made from a UnitSettings template: a person, a vehicle, a pet. Its UnitManager owns it and
// hands it out again and again; everybody else holds a Ref, and matches units by their ID.

#include "engine/base/object.h"
#include "engine/math/vec.h"
#include "game/core/base/forward.h"

namespace npc {

class AnyLoan;
class AnyUnitManager;

// Every unit class has a constructor without arguments.
class IUnit : public engine::Tracked {
 public:
  IUnit() = default;
  IUnit(const IUnit&) = delete;
  IUnit& operator=(const IUnit&) = delete;
  virtual ~IUnit() = default;

  // The ObjectId of its object, from Init on. It stays through every release and respawn.
  virtual int ID() const = 0;
  virtual bool IsSpawned() const = 0;
  virtual bool IsDead() const { return false; }  // a vehicle: wrecked
  virtual bool IsSunk() const { return false; }
  virtual engine::Vec3 Position() const = 0;
  virtual engine::Quat Rotation() const = 0;
  virtual core::UnitSettings* Template() const = 0;

  // Binds it for good to a freshly made object. It counts as spawned from here on.
  virtual void Init(engine::Node& gameObject) = 0;
  virtual engine::Node* GetGameObject() const = 0;             // null once the object is gone
  virtual void SetTemplate(core::UnitSettings* settings) = 0;  // before Init

  // One flag, not a count: its manager refuses to release a locked unit.
  virtual void LockRelease() = 0;
  virtual void UnlockRelease() = 0;
  virtual bool IsReleaseLocked() const = 0;
  bool IsLent() const { return _loans > 0; }  // see Loan

  // For its manager. Release switches the object off and is harmless on a unit that is not spawned.
  virtual void Respawn(engine::Vec3 position, const engine::Quat& rotation) = 0;
  virtual void Release() = 0;

 private:
  friend AnyLoan;
  friend AnyUnitManager;
  AnyUnitManager* _manager = nullptr;  // which owns it
  int _loans = 0;
  bool _isWantedBack = false;  // released while it was lent
};

// A unit that wants to know when a static spawner has put it on its spot.
class ISpawnActivatable {
 public:
  virtual ~ISpawnActivatable() = default;
  virtual void OnSpawnedFromStaticSpawner() = 0;
};

}  // namespace npc
