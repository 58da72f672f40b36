#pragma once
// A rider is a vehicle, the brain that drives it and the figure that is seen in its seat. The driver bails out when
// the vehicle is nearly wrecked. Keep riders by shared_ptr.

#include <memory>

#include "engine/base/event.h"
#include "game/npc/roles/role_contracts.h"
#include "game/npc/units/car_unit.h"

namespace vehicles {
class DriverBrain;
}

namespace npc {

class HumanActorUnit;

// What the riders of traffic and of the police share.
class Rider : public engine::Tracked,
              public IRoleDirty,
              public IRolePositioned,
              public IUnitProvider,
              public std::enable_shared_from_this<Rider> {
 public:
  Rider(const Rider&) = delete;
  Rider& operator=(const Rider&) = delete;

  npc::CarUnit* CarUnit() const { return _carUnit.Get(); }
  vehicles::DriverBrain& Brain() const { return *_brain; }
  bool HasBrainControl() const;
  void Release();  // stops listening; its owner releases the units

  IUnit* GetUnit() const override { return _carUnit.Get(); }
  int GetUnitID() const override { return _carUnit ? _carUnit->ID() : kNoUnit; }
  engine::Vec3 GetPosition() const override { return _carUnit->Position(); }
  ITimeMark& GetDirtyMark() override { return _dirtyMark; }

 protected:
  // The brain has entered the car.
  Rider(npc::CarUnit& car, std::shared_ptr<vehicles::DriverBrain> brain);

 private:
  virtual void RaiseReachedDestination() = 0;
  virtual void RaiseLeftCar() = 0;
  void OnDamaged();
  void LeftCar(vehicles::DriverBrain&);
  void ReachedDestination(vehicles::DriverBrain&);

  engine::Ref<npc::CarUnit> _carUnit;
  std::shared_ptr<vehicles::DriverBrain> _brain;
  TimeMark _dirtyMark;
};

// A car or a boat of the traffic.
class StreetRider final : public Rider, public IReleasable {
 public:
  StreetRider(npc::CarUnit& car, HumanActorUnit& actor, std::shared_ptr<vehicles::DriverBrain> brain);

  engine::Event<StreetRider&> OnReachedDestination, OnLeftCar;

  HumanActorUnit* ActorUnit() const { return _actorUnit.Get(); }
  bool CanRelease() const override { return true; }
  float GetLifeTime() const override { return CarUnit() ? CarUnit()->Lifetime() : 0; }
  bool CanMove() const override { return HasBrainControl(); }

 private:
  void RaiseReachedDestination() override { OnReachedDestination(*this); }
  void RaiseLeftCar() override { OnLeftCar(*this); }

  engine::Ref<HumanActorUnit> _actorUnit;
};

}  // namespace npc
