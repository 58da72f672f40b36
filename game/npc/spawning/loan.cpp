/*
 * Keeps the number of loans in the unit itself, so that several loans of one unit know of each
 * other.
 */
#include "game/npc/spawning/loan.h"

#include "game/npc/spawning/unit_manager.h"

namespace npc {

AnyLoan::AnyLoan(IUnit& unit) : _unit(unit) { ++unit._loans; }

AnyLoan& AnyLoan::operator=(AnyLoan&& other) noexcept {
  if (this != &other) {
    LetGo();
    _unit = std::exchange(other._unit, {});
  }
  return *this;
}

LoanState AnyLoan::State() const {
  // Empty means never set or already ended; a unit that was lost while on loan is Gone instead.
  if (_unit.IsEmpty()) return LoanState::None;
  if (!_unit || !_unit->IsSpawned() || !_unit->GetGameObject()) return LoanState::Gone;
  if (_unit->IsDead()) return LoanState::Dead;
  return _unit->IsSunk() ? LoanState::Sunk : LoanState::Well;
}

void AnyLoan::GiveBack() {
  IUnit* unit = std::exchange(_unit, {}).Get();
  if (!unit) return;
  --unit->_loans;
  if (unit->_manager) unit->_manager->Release(unit);
}

void AnyLoan::LetGo() {
  // Emptied first, so a second call or the destructor cannot lower the count again.
  IUnit* unit = std::exchange(_unit, {}).Get();
  if (unit && --unit->_loans == 0 && unit->_isWantedBack) unit->_manager->ReleaseSoon(*unit);
}

}  // namespace npc
