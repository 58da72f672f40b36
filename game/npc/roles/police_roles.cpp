/*
 * Answers questions about the police in a vehicle and on foot by asking the unit that each role
 * refers to, so little is stored here. The rider's answers combine two sources, the brain that
 * drives and the car, while the officer's come from his bot unit. Map calls are passed on while
 * there is a unit and do nothing without one.
 */
#include "game/npc/roles/police_roles.h"

#include "engine/scene/node.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/units/human_actor_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/vehicles/physics/boats/police_boat.h"

namespace npc {

// The brain is moved on to Rider, which starts listening to it at once. The npc:: is needed
// because inside the class CarUnit names the accessor, not the type.
PoliceRider::PoliceRider(npc::CarUnit& car, HumanActorUnit& driver, core::UnitSettings* driverNpc,
                         std::shared_ptr<vehicles::DriverBrain> brain, bool canLeft)
    : Rider(car, std::move(brain)), _driver{driver, driverNpc}, _canLeft(canLeft) {}

bool PoliceRider::IsDead() const { return !HasBrainControl() || !CarUnit() || CarUnit()->IsDead(); }
bool PoliceRider::IsBoat() const {
  return GetTemplate() && GetTemplate()->unitCategory == core::UnitCategory::Boat;
}

bool PoliceRider::HasCrewOnDeck() const {
  // The component is looked up for boats only, so a car, a missing unit and a boat without that
  // component all give false.
  const auto* boat =
      CarUnit() && IsBoat() ? CarUnit()->Transform()->GetComponent<vehicles::PoliceBoat>() : nullptr;
  return boat && boat->IsDeckOpen();
}

void PoliceRider::ShowOnMap() {
  if (CarUnit()) CarUnit()->ShowOnMap();
}
void PoliceRider::HideOnMap() {
  if (CarUnit()) CarUnit()->HideOnMap();
}

PolicePedestrian::PolicePedestrian(npc::HumanBotUnit& officer) : _humanBotUnit(officer) {}

void PolicePedestrian::SetDeckBoat(vehicles::PoliceBoat* boat) { _deckBoat = boat; }
bool PolicePedestrian::IsOnBoatDeck() const {
  return _deckBoat && _deckBoat->HasDeckCrew(_humanBotUnit.Get());
}

// Without a unit he counts as dead, and accordingly as neither active nor able to move.
bool PolicePedestrian::IsDead() const { return !_humanBotUnit || _humanBotUnit->IsDead(); }
bool PolicePedestrian::IsActive() const { return _humanBotUnit && _humanBotUnit->IsActive(); }
bool PolicePedestrian::CanMove() const { return _humanBotUnit && _humanBotUnit->CanMove(); }
// Needs the unit, unlike the answers around it, so rule out IsDead first.
engine::Vec3 PolicePedestrian::GetPosition() const { return _humanBotUnit->Position(); }
core::UnitSettings* PolicePedestrian::GetTemplate() const {
  return _humanBotUnit ? _humanBotUnit->Template() : nullptr;
}
int PolicePedestrian::GetUnitID() const { return _humanBotUnit ? _humanBotUnit->ID() : kNoUnit; }
IUnit* PolicePedestrian::GetUnit() const { return _humanBotUnit.Get(); }

void PolicePedestrian::ShowOnMap() {
  if (_humanBotUnit) _humanBotUnit->ShowOnMap();
}
void PolicePedestrian::HideOnMap() {
  if (_humanBotUnit) _humanBotUnit->HideOnMap();
}

}  // namespace npc
