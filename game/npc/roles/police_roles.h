/*
 * Gives the police two roles that can be handled through shared interfaces, whether the officer
 * rides or walks. The rider builds on Rider, which listens to the brain and calls back through
 * private hooks that raise the events here. The driver's actor travels with the settings and the
 * flag that matter once he gets out. Both roles store a target mode that changes only through
 * SetTargetMode; nothing in these classes acts on it.
 */
#pragma once
// The police in a vehicle and on foot. Their registry decides when they go; their controllers set the target mode.

#include <vector>

#include "engine/data/enum.h"
#include "game/npc/roles/rider_roles.h"

namespace vehicles {
class PoliceBoat;
}

namespace npc {

class HumanBotUnit;

ENGINE_ENUM(PoliceTargetMode, Starting, LastPlayerPosition, Searching, Chasing, Wander, Neutral);

struct PoliceRiderActor {
  engine::Ref<HumanActorUnit> Actor;
  core::UnitSettings* NpcSettings = nullptr;  // who he is once he has got out
};

class PoliceRider final : public Rider,
                          public IRoleMortal,
                          public IRoleTemplated,
                          public IRoleActivated,
                          public IMapEntity {
 public:
  PoliceRider(npc::CarUnit& car, HumanActorUnit& driver, core::UnitSettings* driverNpc,
              std::shared_ptr<vehicles::DriverBrain> brain, bool canLeft);

  engine::Event<PoliceRider&> OnReachedDestination, OnLeftCar;

  const PoliceRiderActor& Driver() const { return _driver; }
  bool CanLeft() const { return _canLeft; }  // its crew may go on on foot
  // The units of the police resource that it was drawn from.
  const std::vector<core::UnitSettings*>& ResourceUnits() const { return _resourceUnits; }
  // Replaces the whole list. The role holds plain pointers and deletes none of them, so the
  // settings must stay alive as long as the list is read.
  void SetResourceUnits(std::vector<core::UnitSettings*> units) { _resourceUnits = std::move(units); }
  PoliceTargetMode TargetMode() const { return _targetMode; }
  void SetTargetMode(PoliceTargetMode mode) { _targetMode = mode; }
  bool IsBoat() const;
  bool HasCrewOnDeck() const;

  bool IsDead() const override;  // also a whole car that nobody drives any more
  ITimeMark& GetDeadMark() override { return _deadMark; }
  // IsDead has already ruled out a missing car, so the second half can use the pointer. A car
  // whose brain has no vehicle is inactive even while it is spawned.
  bool IsActive() const override { return !IsDead() && CarUnit()->IsSpawned(); }
  bool CanMove() const override { return IsActive(); }
  // Null without a car, which is why IsBoat tests the template before it reads the category.
  core::UnitSettings* GetTemplate() const override { return CarUnit() ? CarUnit()->Template() : nullptr; }
  void ShowOnMap() override;
  void HideOnMap() override;

 private:
  // Rider can't name the concrete type in an event, so it calls this hook and the rider passes
  // itself to its own listeners.
  void RaiseReachedDestination() override { OnReachedDestination(*this); }
  void RaiseLeftCar() override { OnLeftCar(*this); }

  TimeMark _deadMark;
  // Const, so the pair of actor and settings is fixed when the rider is made.
  const PoliceRiderActor _driver;
  const bool _canLeft;
  std::vector<core::UnitSettings*> _resourceUnits;
  PoliceTargetMode _targetMode = PoliceTargetMode::Starting;
};

class PolicePedestrian final : public IRoleMortal,
                               public IRoleTemplated,
                               public IRolePositioned,
                               public IRoleActivated,
                               public IRoleDirty,
                               public IMapEntity,
                               public IUnitProvider {
 public:
  explicit PolicePedestrian(npc::HumanBotUnit& officer);

  npc::HumanBotUnit* HumanBotUnit() const { return _humanBotUnit.Get(); }
  PoliceTargetMode TargetMode() const { return _targetMode; }
  void SetTargetMode(PoliceTargetMode mode) { _targetMode = mode; }
  bool IsSlowDownSpeed() const { return _isSlowDownSpeed; }
  void SetSlowDownSpeedState(bool slow) { _isSlowDownSpeed = slow; }
  // Naming the boat is not enough to put him on deck: IsOnBoatDeck also asks the boat whether he
  // is in its crew.
  void SetDeckBoat(vehicles::PoliceBoat* boat);
  bool IsOnBoatDeck() const;  // while that boat lists him as its crew

  bool IsDead() const override;
  ITimeMark& GetDeadMark() override { return _deadMark; }
  ITimeMark& GetDirtyMark() override { return _dirtyMark; }
  bool IsActive() const override;
  engine::Vec3 GetPosition() const override;
  bool CanMove() const override;
  core::UnitSettings* GetTemplate() const override;
  void ShowOnMap() override;
  void HideOnMap() override;
  int GetUnitID() const override;
  IUnit* GetUnit() const override;

 private:
  engine::Ref<npc::HumanBotUnit> _humanBotUnit;
  engine::Ref<vehicles::PoliceBoat> _deckBoat;
  // Set from outside through the getters. IsDead doesn't read the first one, so a dead officer may
  // still have an inactive mark.
  TimeMark _deadMark, _dirtyMark;
  PoliceTargetMode _targetMode = PoliceTargetMode::Starting;
  bool _isSlowDownSpeed = false;
};

}  // namespace npc
