#pragma once
// The roles of those who stand on the spots of a static spawner.

#include "engine/base/object.h"
#include "game/npc/roles/role_contracts.h"

namespace vehicles {
class IVehicleActivator;
}

namespace npc {

class CarUnit;
class HumanBotUnit;

class StaticHuman : public IRoleStatic<HumanBotUnit>, public IReleasable, public IUnitProvider {
 public:
  engine::Ref<HumanBotUnit> Unit;

  void Init(HumanBotUnit& unit) override;
  void Dispose() override { Unit.Clear(); }
  void Prepare() override;
  HumanBotUnit* GetConcreteUnit() const override { return Unit.Get(); }
  void Activate() override {}
  void Deactivate() override {}
  bool CanRelease() const override { return true; }
  float GetLifeTime() const override;
  int GetUnitID() const override;
  IUnit* GetUnit() const override;

 protected:
  StaticHuman() = default;
};

// Stands about with an idle of his own, and is stunned rather than killed.
class StaticPedestrian final : public StaticHuman {
 public:
  void Prepare() override;
};

class StaticGangster final : public StaticHuman {};

// A parked vehicle: asleep while the player is near, and switched off while he is not.
class StaticVehicle final : public engine::Tracked,
                            public IRoleStatic<CarUnit>,
                            public IReleasable,
                            public IUnitProvider {
 public:
  void Init(CarUnit& unit) override;
  void Dispose() override;
  void Prepare() override;
  CarUnit* GetConcreteUnit() const override { return _unit.Get(); }
  void Activate() override;
  void Deactivate() override;  // not while it still rolls after its driver has left
  bool CanRelease() const override { return true; }
  float GetLifeTime() const override;
  int GetUnitID() const override;
  IUnit* GetUnit() const override;

 private:
  vehicles::IVehicleActivator* Activator() const;
  void Sleep();
  void OnVehicleExited();

  engine::Ref<CarUnit> _unit;
  bool _active = false;
};

}  // namespace npc
