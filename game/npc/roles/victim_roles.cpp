/*
 * Reports the death of a possible victim and answers who attacked last. A person is followed
 * through his brain and a rider through the damage of his vehicle, yet both end in Dead. The
 * constructors subscribe and Release unsubscribes.
 */
#include "game/npc/roles/victim_roles.h"

#include "game/core/catalogues/unit_settings.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/scene/damage/i_damage.h"

namespace npc {

VictimPedestrian::VictimPedestrian(HumanBotUnit& unit) : _humanBotUnit(unit) {
  if (NpcBrain* brain = unit.Brain()) brain->OnDeath.Add(this, &VictimPedestrian::Dead);
}

// Only ends the listening: the reference to the unit stays, so the getters go on answering.
void VictimPedestrian::Release() {
  if (NpcBrain* brain = _humanBotUnit ? _humanBotUnit->Brain() : nullptr) {
    brain->OnDeath.Remove(this, &VictimPedestrian::Dead);
  }
}

// Null if the person or his brain is gone, so the caller has to check.
engine::Node* VictimPedestrian::GetLastAttacker() const {
  const NpcBrain* brain = _humanBotUnit ? _humanBotUnit->Brain() : nullptr;
  return brain ? brain->LastAttacker() : nullptr;
}

// Type and category need a unit that still exists, whereas GetUnitID() falls back to kNoUnit.
core::UnitType VictimPedestrian::GetUnitType() const { return _humanBotUnit->Template()->unitType; }
core::UnitCategory VictimPedestrian::GetUnitCategory() const {
  return _humanBotUnit->Template()->unitCategory;
}
int VictimPedestrian::GetUnitID() const { return _humanBotUnit ? _humanBotUnit->ID() : kNoUnit; }
IUnit* VictimPedestrian::GetUnit() const { return _humanBotUnit.Get(); }

VictimRider::VictimRider(CarUnit& unit) : _carUnit(unit) {
  // A vehicle without a damage part is accepted, but its death is then never reported.
  if (scene::IDamage* damage = unit.Damage()) damage->OnDead.Add(this, &VictimRider::Dead);
}

void VictimRider::Release() {
  if (scene::IDamage* damage = _carUnit ? _carUnit->Damage() : nullptr)
    damage->OnDead.Remove(this, &VictimRider::Dead);
}

engine::Node* VictimRider::GetLastAttacker() const {
  const scene::IDamage* damage = _carUnit ? _carUnit->Damage() : nullptr;
  return damage ? damage->GetLastAttacker() : nullptr;
}

core::UnitType VictimRider::GetUnitType() const { return _carUnit->Template()->unitType; }
core::UnitCategory VictimRider::GetUnitCategory() const { return _carUnit->Template()->unitCategory; }
int VictimRider::GetUnitID() const { return _carUnit ? _carUnit->ID() : kNoUnit; }
IUnit* VictimRider::GetUnit() const { return _carUnit.Get(); }

}  // namespace npc
