#pragma once
// Every spawned person and vehicle has one of these beside its other role, so that its death can be counted.

#include "engine/base/event.h"
#include "game/core/base/enums.h"
#include "game/npc/roles/role_contracts.h"

namespace npc {

class CarUnit;
class HumanBotUnit;

class IRoleVictim : public IUnitProvider {
 public:
  engine::Event<IRoleVictim&> OnDeadEvent;  // a listener may drop the role
  virtual core::UnitType GetUnitType() const = 0;
  virtual core::UnitCategory GetUnitCategory() const = 0;
  virtual engine::Node* GetLastAttacker() const = 0;
  virtual void Release() = 0;  // stops listening to the unit
};

class VictimPedestrian final : public engine::Tracked, public IRoleVictim {
 public:
  explicit VictimPedestrian(HumanBotUnit& unit);
  core::UnitType GetUnitType() const override;
  core::UnitCategory GetUnitCategory() const override;
  engine::Node* GetLastAttacker() const override;
  void Release() override;
  int GetUnitID() const override;
  IUnit* GetUnit() const override;

 private:
  void Dead() { OnDeadEvent(*this); }
  engine::Ref<HumanBotUnit> _humanBotUnit;
};

class VictimRider final : public engine::Tracked, public IRoleVictim {
 public:
  explicit VictimRider(CarUnit& unit);
  core::UnitType GetUnitType() const override;
  core::UnitCategory GetUnitCategory() const override;
  engine::Node* GetLastAttacker() const override;
  void Release() override;
  int GetUnitID() const override;
  IUnit* GetUnit() const override;

 private:
  void Dead() { OnDeadEvent(*this); }
  engine::Ref<CarUnit> _carUnit;
};

}  // namespace npc
