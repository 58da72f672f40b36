/*
 * Binds one reusable role to a gang member after another, counting the damage each has taken and
 * keeping an icon over his head. SetUnit is the way in, for the constructor too: it lets go of the
 * former person, resets the count and listens to the new one. Death undoes the listening and then
 * tells the handler.
 */
#include "game/npc/roles/scripted/rampage_gangster.h"

#include "game/npc/brain/body_area.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/units/human_bot_unit.h"

namespace npc {

RampageGangster::RampageGangster(IGangsterIcons& handler, npc::HumanBotUnit& unit, int health, int triggerId)
    : _handler(handler) {
  SetUnit(unit, health, triggerId);
}

void RampageGangster::SetUnit(npc::HumanBotUnit& unit, int health, int triggerId) {
  // Must run while _unit is still the former person, or his brain would go on reporting to this
  // role.
  RemoveListeners();
  _unit = unit;
  unit.SetStartingHealth(health);
  _triggerId = triggerId;
  // Read before Reset(), which sets this distance again.
  _defaultStoppingDistance = unit.StoppingDistance();
  _startHealth = _currentHealths = health;
  AddListeners();
  Reset();
}

HumanBotUnit* RampageGangster::HumanBotUnit() const { return _unit.Get(); }

void RampageGangster::AddListeners() {
  // Keeps a second call from subscribing twice or leaving an icon behind.
  RemoveListeners();
  _unit->Brain()->OnDamage.Add(this, &RampageGangster::InvokeDamaged);
  _unit->Brain()->OnDeath.Add(this, &RampageGangster::InvokeDied);
  Quarry::Mark(*_unit->Brain(), true);
  _icon = _handler.CreateIcon(_unit->Head());
}

void RampageGangster::RemoveListeners() {
  if (NpcBrain* brain = _unit ? _unit->Brain() : nullptr) {
    brain->OnDamage.Remove(this, &RampageGangster::InvokeDamaged);
    brain->OnDeath.Remove(this, &RampageGangster::InvokeDied);
    Quarry::Mark(*brain, false);
  }
  if (_icon) _handler.RemoveIcon(*_icon);
  _icon.Clear();
}

void RampageGangster::Reset() {
  _unit->SetLookAtState(false);
  _unit->StopReactionsOnPlayer();
  _unit->SetDefaultMovementType(MovementState::Run);
  _unit->SetMovementType(MovementState::Run);
  _unit->SetWeaponTypeSwitcher(WeaponType::Both);
  _unit->SetStoppingDistance(_defaultStoppingDistance);
}

void RampageGangster::ClearState(float wanderRadius) {
  _unit->ClearTarget(true);
  _unit->ClearLookAt();
  _unit->ResetChaseDistance();
  _unit->DeactivateCombatState();
  _unit->SetMovementType(MovementState::Run);
  _unit->SetStoppingDistance(_defaultStoppingDistance);
  _unit->SetWanderRadius(wanderRadius);
  _unit->SetWanderDynamic();
}

void RampageGangster::Show() {
  // After his death the icon is gone, so Show() and Hide() do nothing until the next SetUnit().
  if (_unit && _icon) _unit->Show(), _icon->Show();
}

void RampageGangster::Hide() {
  if (_unit && _icon) _unit->Hide(), _icon->Hide();
}

void RampageGangster::InvokeDamaged(int amount) {
  // With 30 health, hits of 20 and 50 count as 20 and 10, so the total never exceeds what he
  // started with.
  int counted = std::min(amount, _currentHealths);
  _currentHealths -= counted;
  OnDamaged(*this, counted, _triggerId);
}

void RampageGangster::InvokeDied() {
  // Comes first because a handler may call SetUnit() during the event; done afterwards, it would
  // strip the new person of his listeners and icon.
  RemoveListeners();
  OnDied(*this, _triggerId);
}

}  // namespace npc
