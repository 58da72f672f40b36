/*
 * Holds a car still during a meeting and later gives it back as it was. RaceCarHold saves the
 * body's state, freezes it through Apply and undoes that in its destructor; each step first asks
 * IsCurrent whether this is still the same spawn of the car. RaceVehicleState separately saves
 * health and nitro, and puts them back only if the car was used.
 */
#include "game/minigames/races/race_car_hold.h"

#include "game/scene/damage/unit_damage_receiver.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/vehicles/physics/cars/mortavin_car.h"
#include "game/vehicles/physics/dynamics/drivetrain/motor.h"

namespace minigames {

RaceCarHold::RaceCarHold(npc::CarUnit& car, Input input, bool restoreMotion)
    : _car(car), _input(std::move(input)), _spawnVersion(car.SpawnVersion()), _restoreMotion(restoreMotion) {
  // Without a vehicle or body _body stays empty, IsCurrent is false, and both Apply and the
  // destructor leave the car alone.
  if (!car.Vehicle() || !car.Vehicle()->GetRigidBody()) return;
  _body = car.Vehicle()->GetRigidBody();
  _constraints = _body->Constraints();
  _wasKinematic = _body->IsKinematic();
  _velocity = _body->Velocity(), _angularVelocity = _body->AngularVelocity();
  _controller = car.Vehicle()->GetController<vehicles::MortavinCar>();
  _wasMovementLocked = _controller && _controller->IsMovementLocked();
  if (auto* simulation = car.Simulation()) _generation = simulation->Generation();
  Apply();
}

RaceCarHold::~RaceCarHold() {
  if (!IsCurrent()) return;
  if (_controller) _controller->SetMovementLocked(_wasMovementLocked);
  GiveInput();
  if (!IsCurrent()) return;
  _body->SetConstraints(_constraints);
  if (!_car->Simulation()) _body->SetKinematic(_wasKinematic);
  // Speeds are given back only to a body that physics moves; a kinematic one does not follow them.
  if (!_restoreMotion || _body->IsKinematic()) return;
  _body->SetVelocity(_velocity);
  _body->SetAngularVelocity(_angularVelocity);
}

bool RaceCarHold::IsCurrent() const {
  if (!_car || !_car->IsSpawned() || _car->SpawnVersion() != _spawnVersion) return false;
  if (!_body || !_body->GetNode().IsActive()) return false;
  const auto* simulation = _car->Simulation();
  return !simulation || (simulation->IsActive() && simulation->Generation() == _generation);
}

void RaceCarHold::Apply() {
  if (IsCurrent()) GiveInput();
  if (IsCurrent() && _controller) _controller->SetMovementLocked(true);
  if (!IsCurrent()) return;
  const auto* simulation = _car->Simulation();
  if (!simulation || !simulation->IsBeingPlaced()) _body->SetKinematic(false);
  // Built from the saved constraints, not the present ones, so Apply can be repeated and the
  // destructor still restores the original set.
  _body->SetConstraints(_constraints | HeldConstraints);
  if (_body->IsKinematic()) return;
  // Only the vertical speed survives: (12, -0.5, 3) becomes (0, -0.5, 0).
  _body->SetVelocity({0, _body->Velocity().y, 0});
  _body->SetAngularVelocity({});
  _body->WakeUp();
}

void RaceCarHold::GiveInput() {
  const auto* seat = _car->EnterableVehicle();
  // The input goes in only when somebody sits at the wheel, which is why Apply has to run again
  // after a driver gets in.
  _car->Vehicle()->SetInput(seat && seat->HasDriver() ? _input() : nullptr);
}

RaceVehicleState::RaceVehicleState(npc::CarUnit& car)
    : _car(car),
      _damage(dynamic_cast<scene::UnitDamageReceiver*>(car.Damage())),
      _motor(car.Transform()->GetFirstBelow<vehicles::Motor>(true)) {
  if (_damage) _health = _damage->GetHealth();
  if (_motor) _nitro = _motor->boost, _motorHealth = _motor->Health;
  // Once released, the car may serve somebody else, and clearing the reference keeps Restore from
  // writing old values into it.
  car.OnReleaseEvent.Add(this, [this](npc::CarUnit&) { _car.Clear(); });
}

void RaceVehicleState::Restore() {
  // The exchange spends the mark, so the destructor does nothing after an explicit Restore unless
  // Use was called in between.
  if (!std::exchange(_used, false) || !_car || !_car->IsSpawned() || !_car->Transform()) return;
  if (_damage) _damage->RestoreHealth(_health);
  if (!_motor) return;
  _motor->Health = _motorHealth;
  _motor->SetBoost(_nitro);
}

}  // namespace minigames
