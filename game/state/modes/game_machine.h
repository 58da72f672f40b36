#pragma once
// Where the player stands with the police: free, wanted, arrested or killed. It decides nothing: the wanted
// system, the player's health and the scenarios fire its triggers, and all others listen to its states. A
// trigger that does not fit the present state throws InvalidTransition.

#include "engine/base/object.h"
#include "engine/base/state_machine.h"
#include "engine/data/enum.h"
#include "game/state/modes/game_states.h"
#include "game/state/modes/wanted_state.h"

namespace state {

class EventMachine;

ENGINE_ENUM(GameState, Init, Exploration, Escaping, Arrested, Killed);
ENGINE_ENUM(GameTrigger, Start, Wanted, EnterArrestZone, LeaveArrestZone, EnterVanishZone, LeaveVanishZone,
            WantedLevelIncrement, ArrestPercentUpdate, VanishPercentUpdate, Vanish, Arrest, Kill, Heal,
            Release);

class GameMachine : public engine::Tracked {
 public:
  explicit GameMachine(EventMachine& eventMachine);

  GameExplorationState ExplorationState;
  ::state::WantedState WantedState;
  ::state::KilledState KilledState;
  ::state::ArrestedState ArrestedState;

  void Start();
  // Nothing happens while the police are switched off or a race is prepared; the same for
  // IncrementWantedLevel.
  void Wanted();
  void IncrementWantedLevel(int value);
  // Switched off, they also lose a player who is wanted now.
  void SetPoliceEnabled(bool enabled);
  // Forced: the game wanted it so; otherwise the player got away.
  void Vanish(bool forced);
  void EnterArrestZone();
  void LeaveArrestZone();
  void EnterVanishZone();
  void LeaveVanishZone();
  void UpdateArrestPercent(float value);
  void UpdateVanishPercent(float value);
  void Arrest();
  void Kill();
  void Heal();
  void Release();

 private:
  bool CanBeWanted() const;

  EventMachine& _eventMachine;
  bool _isPoliceEnabled = true;
  engine::StateMachine<GameState, GameTrigger> _stateMachine{GameState::Init};
};

}  // namespace state
