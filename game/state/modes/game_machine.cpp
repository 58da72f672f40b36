#include "game/state/modes/game_machine.h"

#include "game/state/events/event_machine.h"

namespace state {

GameMachine::GameMachine(EventMachine& eventMachine) : _eventMachine(eventMachine) {
  using State = GameState;
  using Trigger = GameTrigger;
  auto configure = [this](State state, BaseState & object) -> auto& {
    return _stateMachine.In(state).OnEntry([&object] { object.OnEnterState(); }).OnExit([&object] {
      object.OnExitState();
    });
  };
  ::state::WantedState& wanted = WantedState;

  _stateMachine.In(State::Init).Permit(Trigger::Start, State::Exploration);
  configure(State::Exploration, ExplorationState)
      .Permit(Trigger::Wanted, State::Escaping)
      .Permit(Trigger::Kill, State::Killed)
      .OnEntryFrom(Trigger::Vanish, [this] { ExplorationState.OnVanishedEvent(); });
  configure(State::Escaping, WantedState)
      .Permit(Trigger::Vanish, State::Exploration)
      .Permit(Trigger::Arrest, State::Arrested)
      .Permit(Trigger::Kill, State::Killed)
      .Internal(Trigger::EnterArrestZone, [&wanted] { wanted.OnEnterArrestZone(); })
      .Internal(Trigger::LeaveArrestZone, [&wanted] { wanted.OnExitArrestZone(); })
      .Internal(Trigger::EnterVanishZone, [&wanted] { wanted.OnEnterVanishZone(); })
      .Internal(Trigger::LeaveVanishZone, [&wanted] { wanted.OnExitVanishZone(); })
      .Internal<int>(Trigger::WantedLevelIncrement,
                     [&wanted](int value) { wanted.OnLevelIncremented(value); })
      .Internal<float>(Trigger::ArrestPercentUpdate,
                       [&wanted](float value) { wanted.OnArrestPercentUpdated(value); })
      .Internal<float>(Trigger::VanishPercentUpdate,
                       [&wanted](float value) { wanted.OnVanishPercentUpdated(value); });
  configure(State::Arrested, ArrestedState)
      .Permit(Trigger::Release, State::Exploration)
      .Ignore(Trigger::Wanted)
      .Ignore(Trigger::WantedLevelIncrement)
      .Ignore(Trigger::Vanish)
      .Ignore(Trigger::Kill);
  configure(State::Killed, KilledState)
      .Permit(Trigger::Heal, State::Exploration)
      .Ignore(Trigger::Wanted)
      .Ignore(Trigger::WantedLevelIncrement)
      .Ignore(Trigger::Vanish)
      .Ignore(Trigger::Arrest);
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
