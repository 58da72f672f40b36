#pragma once
// Roles that a Releaser may let go as soon as nobody sees them.

#include "game/npc/roles/role_contracts.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/human_bot_unit.h"

namespace npc {

// What they share. Unit is CarUnit or HumanBotUnit.
template <class Unit>
class AmbientRole : public IRoleDirty, public IReleasable, public IRolePositioned, public IUnitProvider {
 public:
  explicit AmbientRole(Unit& unit) : _unit(unit) {}

  Unit* GetConcreteUnit() const { return _unit.Get(); }
  IUnit* GetUnit() const override { return _unit.Get(); }
  int GetUnitID() const override { return _unit ? _unit->ID() : kNoUnit; }
  bool CanRelease() const override { return true; }
  float GetLifeTime() const override { return _unit ? _unit->Lifetime() : 0; }
  engine::Vec3 GetPosition() const override { return _unit->Position(); }
  ITimeMark& GetDirtyMark() override { return _dirtyMark; }

 private:
  engine::Ref<Unit> _unit;
  TimeMark _dirtyMark;
};

// Somebody who walks the streets.
class Pedestrian final : public AmbientRole<HumanBotUnit> {
 public:
  using AmbientRole::AmbientRole;
  bool CanMove() const override;
};

// A vehicle that the player has called.
class PlayerVehicle final : public AmbientRole<CarUnit> {
 public:
  using AmbientRole::AmbientRole;
  bool CanMove() const override;  // somebody drives it
};

}  // namespace npc
