#pragma once
// A borrowed unit: a boss, a race car, somebody who hangs on a balloon. While a loan of it lives, nobody else takes it
// out of the world: whoever releases it meanwhile has his way when the last loan has ended.
//
//   npc::Loan<npc::CarUnit> _car;
//   _car = npc::Loan(*co_await pools.Car.PoolAsync(settings, position, rotation));
//   if (_car.State() != npc::LoanState::Well) ...
//   _car.GiveBack();  // it goes
//   _car.LetGo();     // it stays in the street, as any other; so it does when the loan's owner is gone

#include <utility>

#include "game/npc/units/i_unit.h"

namespace npc {

enum class LoanState { None, Well, Dead, Sunk, Gone };  // Dead: also a wreck

class AnyLoan {
 public:
  AnyLoan(AnyLoan&& other) noexcept : _unit(std::exchange(other._unit, {})) {}
  AnyLoan& operator=(AnyLoan&& other) noexcept;
  ~AnyLoan() { LetGo(); }

  LoanState State() const;
  void GiveBack();
  void LetGo();

 protected:
  AnyLoan() = default;
  explicit AnyLoan(IUnit& unit);
  IUnit* Unit() const { return _unit.Get(); }

 private:
  engine::Ref<IUnit> _unit;
};

template <class T>
class Loan : public AnyLoan {
 public:
  Loan() = default;
  explicit Loan(T& unit) : AnyLoan(unit) {}
  T* Get() const { return static_cast<T*>(Unit()); }  // null once it is gone
  T* operator->() const { return Get(); }
  T& operator*() const { return *Get(); }
  explicit operator bool() const { return Unit(); }
};

}  // namespace npc
