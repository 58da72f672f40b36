#pragma once
// Keeping the player's own car safe while he is at a meeting.

#include <functional>

#include "engine/physics/rigid_body.h"
#include "game/npc/units/car_unit.h"

namespace scene {
class UnitDamageReceiver;
}  // namespace scene
namespace vehicles {
class IVehicleInput;
class MortavinCar;
class Motor;
}  // namespace vehicles

namespace minigames {

// While it lives the car stands still; it may settle on its springs, and its engine revs.
class RaceCarHold {
 public:
  using Input = std::function<vehicles::IVehicleInput*()>;
  static constexpr engine::Freeze HeldConstraints =
      engine::Freeze::PositionX | engine::Freeze::PositionZ | engine::Freeze::Rotation;

  // With `restoreMotion` it rolls on afterwards as it did before.
  RaceCarHold(npc::CarUnit& car, Input input, bool restoreMotion);
  RaceCarHold(const RaceCarHold&) = delete;
  RaceCarHold& operator=(const RaceCarHold&) = delete;
  ~RaceCarHold();

  npc::CarUnit* Car() const { return _car.Get(); }
  bool IsCurrent() const;  // not once its pool has handed it to somebody else
  void Apply();            // again, after it has got a driver

 private:
  void GiveInput();

  engine::Ref<npc::CarUnit> _car;
  Input _input;
  engine::Ref<engine::RigidBody> _body;
  engine::Ref<vehicles::MortavinCar> _controller;
  engine::Freeze _constraints = engine::Freeze::None;
  engine::Vec3 _velocity, _angularVelocity;
  int _spawnVersion, _generation = 0;
  bool _restoreMotion, _wasKinematic = false, _wasMovementLocked = false;
};

// The health and nitro of the car that he came in. A race in it costs neither.
class RaceVehicleState : public engine::Tracked {
 public:
  explicit RaceVehicleState(npc::CarUnit& car);
  RaceVehicleState(const RaceVehicleState&) = delete;
  ~RaceVehicleState() { Restore(); }

  npc::CarUnit* Car() const { return _car.Get(); }  // null once it has gone back to its pool
  void Use(const npc::CarUnit* car) { _used = _used || (car && _car == car); }
  void Restore();  // only after Use

 private:
  engine::Ref<npc::CarUnit> _car;
  engine::Ref<scene::UnitDamageReceiver> _damage;
  engine::Ref<vehicles::Motor> _motor;
  int _health = 0;
  float _nitro = 0, _motorHealth = 0;
  bool _used = false;
};

}  // namespace minigames
