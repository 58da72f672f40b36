/*
 * Ties a spawned person or car to the mission that owns it: damage and death of the unit come out
 * as events that carry the role itself. WatchedPerson keeps what people share, the unit and the
 * health bar, and leaves raising the events to its two final classes, whose events differ in type.
 * AddListeners and RemoveListeners bracket the time in which a role reports. Whether a role may be
 * let go is asked through CanRelease, which combines a state set by the owner with, for people,
 * the fate of the unit.
 */
#pragma once
// Whom and what a mission or the police hunter's job has placed in the world, and watches until it is done with them.

#include <memory>

#include "engine/base/event.h"
#include "game/npc/brain/brain_types.h"
#include "game/npc/roles/role_contracts.h"
#include "game/scene/characters/follower.h"
#include "game/scene/objects/pool_handler.h"
#include "game/ui/world/health_slider.h"

namespace npc {

class CarUnit;
class HumanBotUnit;

using FollowerIcon = scene::PooledItem<scene::Follower>;
using HealthBar = scene::PooledItem<ui::HealthSlider>;

// Somebody with a health bar over his head.
class WatchedPerson : public engine::Tracked,
                      public std::enable_shared_from_this<WatchedPerson>,
                      public IReleasable,
                      public IRolePositioned,
                      public IRoleDirty,
                      public IMapEntity,
                      public IUnitProvider {
 public:
  const int ID;  // his owner's number for him

  void AddListeners();
  virtual void RemoveListeners();  // gives the bar back; also when his brain is gone

  int GetUnitID() const override;
  IUnit* GetUnit() const override;
  float GetLifeTime() const override;
  engine::Vec3 GetPosition() const override;
  bool CanMove() const override;
  ITimeMark& GetDirtyMark() override { return _dirtyMark; }
  void ShowOnMap() override;
  void HideOnMap() override;

 protected:
  WatchedPerson(int id, HumanBotUnit& unit, HealthBar* bar);
  float HealthFraction() const;  // 0 to 1
  bool IsDeadOrGone() const;

  // The unit can be destroyed while the role lives on, so ask IsDeadOrGone() before relying on it.
  engine::Ref<HumanBotUnit> _unit;
  engine::Ref<HealthBar> _bar;

 private:
  // The base cannot raise the events itself: each derived class has events that take its own type,
  // so these two hooks pass *this on with the right one.
  virtual void RaiseDamaged() = 0;
  virtual void RaiseDead() = 0;
  // A bar that is set may still have been destroyed or gone back to its pool, so all three
  // conditions have to hold before it is used.
  bool HasBar() const { return _bar && _bar->IsAlive() && _bar->IsSpawned(); }
  void OnDamaged(int amount);
  void OnDead();

  // GetDirtyMark() hands this out by reference, so callers change the role's own mark and must not
  // keep the reference longer than the role.
  TimeMark _dirtyMark;
};

// Unused lets a living enemy be released; a dead one or one that is gone needs no change of state.
enum class MissionEnemyState { Active, Unused };

class MissionEnemy final : public WatchedPerson {
 public:
  MissionEnemy(int id, HumanBotUnit& unit, HealthBar* healthUI) : WatchedPerson(id, unit, healthUI) {}

  engine::Event<MissionEnemy&> OnDeadEvent, OnDamagedEvent;
  bool EndsFight = false;  // once he and all others like him are dead, the step is over

  HumanBotUnit* ConcreteUnit() const;
  HealthBar* HealthUI() const { return _bar.Get(); }
  float GetHealth() const { return HealthFraction(); }

  // He goes to the place and wanders from there; its children are his waypoints.
  void Init(const engine::Node& place, WanderType wanderType, WaypointType waypointType);
  void SetBehavior(Behaviour behaviour);
  void SetConfidence(Confidence confidence);
  void SetStartingHealth(int health);
  // Only stores the state. Listeners, bar and icon stay as they are until RemoveListeners() is
  // called.
  void SetState(MissionEnemyState state) { _state = state; }
  MissionEnemyState GetState() const { return _state; }
  bool CanRelease() const override { return IsDeadOrGone() || _state == MissionEnemyState::Unused; }

  void SetBotHead(engine::Node* head) { _head = head; }
  engine::Node* GetBotHead() const { return _head.Get(); }
  void SetIcon(FollowerIcon& icon, float offset);  // m above his head
  void UnsetIcon();
  // Overridden because an enemy has an icon to give back besides the bar.
  void RemoveListeners() override;

 private:
  void RaiseDamaged() override { OnDamagedEvent(*this); }
  void RaiseDead() override { OnDeadEvent(*this); }

  MissionEnemyState _state = MissionEnemyState::Active;
  engine::Ref<engine::Node> _head;
  engine::Ref<FollowerIcon> _icon;
};

// Canceled does for a prisoner what Unused does for an enemy: he may be released although he is
// alive.
enum class PrisonerState { Wander, Canceled };

class Prisoner final : public WatchedPerson {
 public:
  Prisoner(int id, npc::HumanBotUnit& unit, HealthBar* healthSlider)
      : WatchedPerson(id, unit, healthSlider) {}

  engine::Event<Prisoner&> OnDeadEvent, OnDamagedEvent;

  // Within this class the plain name HumanBotUnit means this method, which is why the type is
  // written with npc:: in front.
  npc::HumanBotUnit* HumanBotUnit() const;
  HealthBar* HealthSlider() const { return _bar.Get(); }
  float Health() const { return HealthFraction(); }
  void SetState(PrisonerState state) { _state = state; }
  bool CanRelease() const override { return _state == PrisonerState::Canceled || IsDeadOrGone(); }

 private:
  void RaiseDamaged() override { OnDamagedEvent(*this); }
  void RaiseDead() override { OnDeadEvent(*this); }

  PrisonerState _state = PrisonerState::Wander;
};

// Used: the player has got in.
enum class MissionVehicleState { Active, Used, Unused };

// Code in here must not count on a shared_ptr owner, since the tests put a vehicle on the stack:
// shared_from_this() would throw there, while weak_from_this() gives an empty pointer.
class MissionVehicle final : public engine::Tracked,
                             public std::enable_shared_from_this<MissionVehicle>,
                             public IRoleDirty,
                             public IReleasable,
                             public IRolePositioned,
                             public IMapEntity,
                             public IUnitProvider {
 public:
  MissionVehicle(int id, CarUnit& car);

  const int ID;
  engine::Event<MissionVehicle&> OnDeadEvent, OnDamagedEvent, OnEnterVehicleEvent, OnExitVehicleEvent;

  CarUnit* ConcreteUnit() const;
  void AddListeners();
  void RemoveListeners();
  void SetIcon(FollowerIcon& icon, float offset);  // m above its roof; hidden while somebody drives
  void HideIcon();
  void UnsetIcon();
  void LockDoors();
  void UnlockDoors();
  void SetState(MissionVehicleState state) { _state = state; }
  MissionVehicleState GetState() const { return _state; }

  // Unlike a person, a wrecked car is not released on its own account: the owner has to set Unused
  // first. Used, with the player inside, does not allow it either.
  bool CanRelease() const override { return _state == MissionVehicleState::Unused; }
  int GetUnitID() const override;
  IUnit* GetUnit() const override;
  float GetLifeTime() const override;
  engine::Vec3 GetPosition() const override;
  bool CanMove() const override;
  ITimeMark& GetDirtyMark() override { return _dirtyMark; }
  void ShowOnMap() override;
  void HideOnMap() override;

 private:
  void Raise(engine::Event<MissionVehicle&>& event);
  void OnUnitDamaged() { Raise(OnDamagedEvent); }
  void OnUnitDead() { Raise(OnDeadEvent); }
  void OnEnterVehicle();
  void OnExitVehicle();

  engine::Ref<CarUnit> _car;
  engine::Ref<FollowerIcon> _icon;
  MissionVehicleState _state = MissionVehicleState::Active;
  TimeMark _dirtyMark;
};

}  // namespace npc
