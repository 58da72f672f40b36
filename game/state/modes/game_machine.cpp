#include "game/state/modes/game_machine.h"

#include "game/state/events/event_machine.h"
#include "game/state/modes/mode.h"

namespace state {

GameMachine::GameMachine(EventMachine& eventMachine) : _eventMachine(eventMachine) {
  using State = GameState;
  using T = GameTrigger;
  using Wanted = ::state::WantedState;

  _stateMachine.In(State::Init).Permit(T::Start, State::Exploration);
  Mode(_stateMachine, State::Exploration, ExplorationState)
      .Permit(T::Wanted, State::Escaping)
      .Permit(T::Kill, State::Killed);
  _stateMachine.In(State::Exploration).OnEntryFrom(T::Vanish, [this] { ExplorationState.OnVanishedEvent(); });
  Mode(_stateMachine, State::Escaping, WantedState)
      .Permit(T::Vanish, State::Exploration)
      .Permit(T::Arrest, State::Arrested)
      .Permit(T::Kill, State::Killed)
      .On(T::EnterArrestZone, &Wanted::OnEnterArrestZone)
      .On(T::LeaveArrestZone, &Wanted::OnExitArrestZone)
      .On(T::EnterVanishZone, &Wanted::OnEnterVanishZone)
      .On(T::LeaveVanishZone, &Wanted::OnExitVanishZone)
      .On(T::WantedLevelIncrement, &Wanted::OnLevelIncremented)
      .On(T::ArrestPercentUpdate, &Wanted::OnArrestPercentUpdated)
      .On(T::VanishPercentUpdate, &Wanted::OnVanishPercentUpdated);
  Mode(_stateMachine, State::Arrested, ArrestedState)
      .Permit(T::Release, State::Exploration)
      .Ignore(T::Wanted, T::WantedLevelIncrement, T::Vanish, T::Kill);
  Mode(_stateMachine, State::Killed, KilledState)
      .Permit(T::Heal, State::Exploration)
      .Ignore(T::Wanted, T::WantedLevelIncrement, T::Vanish, T::Arrest);
}

bool GameMachine::CanBeWanted() const { return _isPoliceEnabled && !_eventMachine.HasPreparedRace(); }

void GameMachine::Start() { _stateMachine.Fire(GameTrigger::Start); }

void GameMachine::Wanted() {
  if (CanBeWanted()) _stateMachine.Fire(GameTrigger::Wanted);
}

void GameMachine::IncrementWantedLevel(int value) {
  if (CanBeWanted()) _stateMachine.FireWith(GameTrigger::WantedLevelIncrement, value);
}

void GameMachine::SetPoliceEnabled(bool enabled) {
  _isPoliceEnabled = enabled;
  if (!enabled && _stateMachine.IsIn(GameState::Escaping)) Vanish(true);
}

void GameMachine::Vanish(bool forced) {
  int level = WantedState.Level();
  _stateMachine.Fire(GameTrigger::Vanish);
  _eventMachine.FireWantedStateVanished(forced, level);
}

void GameMachine::EnterArrestZone() { _stateMachine.Fire(GameTrigger::EnterArrestZone); }
void GameMachine::LeaveArrestZone() { _stateMachine.Fire(GameTrigger::LeaveArrestZone); }
void GameMachine::EnterVanishZone() { _stateMachine.Fire(GameTrigger::EnterVanishZone); }
void GameMachine::LeaveVanishZone() { _stateMachine.Fire(GameTrigger::LeaveVanishZone); }
void GameMachine::UpdateArrestPercent(float value) {
  _stateMachine.FireWith(GameTrigger::ArrestPercentUpdate, value);
}
void GameMachine::UpdateVanishPercent(float value) {
  _stateMachine.FireWith(GameTrigger::VanishPercentUpdate, value);
}
void GameMachine::Arrest() { _stateMachine.Fire(GameTrigger::Arrest); }
void GameMachine::Kill() { _stateMachine.Fire(GameTrigger::Kill); }
void GameMachine::Heal() { _stateMachine.Fire(GameTrigger::Heal); }
void GameMachine::Release() { _stateMachine.Fire(GameTrigger::Release); }

}  // namespace state
