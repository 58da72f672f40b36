/*
 * Turns what happens to the brain and the car into calls that the concrete rider answers. The
 * constructor subscribes to two events of the brain and to the car's damage, and Release undoes
 * the same three. Low health makes the brain leave the car; when the brain reports that it has
 * left, listeners are told first and the subscriptions end after them.
 */
#include "game/npc/roles/rider_roles.h"

#include "game/npc/units/human_actor_unit.h"
#include "game/scene/damage/i_damage.h"
#include "game/vehicles/features/ai/driver_brain.h"
#include "game/vehicles/features/driving/driver_settings.h"

namespace npc {

Rider::Rider(npc::CarUnit& car, std::shared_ptr<vehicles::DriverBrain> brain)
    : _carUnit(car), _brain(std::move(brain)) {
  _brain->ReachedDestination.Add(this, &Rider::ReachedDestination);
  _brain->LeftCar.Add(this, &Rider::LeftCar);
  // A car without a damage part is accepted; low health then never makes its driver leave.
  if (scene::IDamage* damage = car.Damage()) damage->OnDamaged.Add(this, &Rider::OnDamaged);
}

// The car may be gone by now and is tested, while the shared pointer keeps the brain alive.
void Rider::Release() {
  _brain->ReachedDestination.Remove(this, &Rider::ReachedDestination);
  _brain->LeftCar.Remove(this, &Rider::LeftCar);
  if (scene::IDamage* damage = _carUnit ? _carUnit->Damage() : nullptr)
    damage->OnDamaged.Remove(this, &Rider::OnDamaged);
}

bool Rider::HasBrainControl() const { return _brain->HasVehicle(); }

// The threshold itself counts: with leaveCarHealthPercent at 20, a health of 20 makes him leave
// and 21 does not.
void Rider::OnDamaged() {
  if (_carUnit->Damage()->GetHealthPercent() <= _brain->Settings->leaveCarHealthPercent)
    _brain->ExitVehicle();
}

// A listener may drop the last other reference to this rider, and Release still needs the object
// afterwards, so a local reference holds it until the end.
void Rider::LeftCar(vehicles::DriverBrain&) {
  auto alive = weak_from_this().lock();
  RaiseLeftCar();
  Release();
}

void Rider::ReachedDestination(vehicles::DriverBrain&) {
  auto alive = weak_from_this().lock();
  RaiseReachedDestination();
}

StreetRider::StreetRider(npc::CarUnit& car, HumanActorUnit& actor,
                         std::shared_ptr<vehicles::DriverBrain> brain)
    : Rider(car, std::move(brain)), _actorUnit(actor) {}

}  // namespace npc
