#pragma once
// A role is a small plain object that gives a spawned unit its meaning for one feature: a walker, a parked car, a
// passenger. It holds its unit by Ref and never owns it. Releasers, spawners and the police know a role only by the
// interfaces below. A role that listens to its unit is a Tracked, and stops listening before the unit is released.
//
// Keep roles by shared_ptr: they leave their lists inside their own events.

#include "engine/math/vec.h"
#include "game/core/base/forward.h"

namespace npc {

class IUnit;

// Remembers since when something has been so. Times are game time, in seconds.
class ITimeMark {
 public:
  virtual ~ITimeMark() = default;
  virtual void Activate(float time) = 0;  // an active mark keeps its first time
  virtual void Deactivate() = 0;
  virtual bool IsActive() const = 0;
  virtual float Time() const = 0;
  virtual float Duration(float now) const = 0;  // 0 while it is not active
};

class TimeMark final : public ITimeMark {
 public:
  void Activate(float time) override {
    if (!_active) _time = time;
    _active = true;
  }
  void Deactivate() override { _active = false; }
  bool IsActive() const override { return _active; }
  float Time() const override { return _time; }
  float Duration(float now) const override { return _active ? now - _time : 0; }

 private:
  bool _active = false;
  float _time = 0;
};

class IUnitProvider {
 public:
  static constexpr int kNoUnit = -1;
  virtual ~IUnitProvider() = default;
  virtual int GetUnitID() const = 0;   // kNoUnit without one
  virtual IUnit* GetUnit() const = 0;  // null without one
};

class IReleasable {
 public:
  virtual ~IReleasable() = default;
  virtual bool CanRelease() const = 0;    // the feature has finished with the unit
  virtual float GetLifeTime() const = 0;  // seconds since it was spawned; 0 without a unit
};

class IRoleDirty {
 public:
  virtual ~IRoleDirty() = default;
  virtual ITimeMark& GetDirtyMark() = 0;  // since when it has been out of view
};

class IRoleMortal {
 public:
  virtual ~IRoleMortal() = default;
  virtual bool IsDead() const = 0;
  virtual ITimeMark& GetDeadMark() = 0;  // since when it is known to be dead
};

class IRolePositioned {
 public:
  virtual ~IRolePositioned() = default;
  virtual engine::Vec3 GetPosition() const = 0;
  virtual bool CanMove() const = 0;
};

class IRoleActivated {
 public:
  virtual ~IRoleActivated() = default;
  virtual bool IsActive() const = 0;  // alive, spawned and ready
};

class IRoleTemplated {
 public:
  virtual ~IRoleTemplated() = default;
  virtual core::UnitSettings* GetTemplate() const = 0;
};

class IMapEntity {
 public:
  virtual ~IMapEntity() = default;
  virtual void ShowOnMap() = 0;
  virtual void HideOnMap() = 0;
};

// The role of whoever stands on one spot of a static spawner. One object serves all units that come to the spot.
template <class T>
class IRoleStatic {
 public:
  virtual ~IRoleStatic() = default;
  virtual void Init(T& unit) = 0;
  virtual void Dispose() = 0;  // forgets the unit
  virtual void Prepare() = 0;  // a frame after Init
  virtual T* GetConcreteUnit() const = 0;
  // The player is near, or not. Called again on every pass.
  virtual void Activate() = 0;
  virtual void Deactivate() = 0;
};

}  // namespace npc
