/*
 * Counts and saves an attempt when a battle is entered, and notes why it ended before listeners
 * are told, so they can read the reason from Data.
 */
#include "game/minigames/states/rampage_state.h"

#include "game/minigames/rampage/rampage_storage.h"
#include "game/state/storage/storage.h"

namespace minigames {

void RampageState::OnEnterState() {
  // Comes before the copying, so a stored attempt number of 4 reaches Data as 5.
  AddAttempt();
  Data.CurrentLevel = _storage.GetData().level;
  Data.AttemptNumber = _storage.GetData().attemptNumber;
  BaseState::OnEnterState();
}

void RampageState::AddAttempt() {
  ++_storage.GetData().attemptNumber;
  _storage.Flush();
}

void RampageState::InvokeBossDied(int remainingProgress) {
  Data.Reason = ReasonSuccess;
  OnBossDiedEvent(remainingProgress);
}

void RampageState::InvokeEscapeBattle() {
  Data.Reason = ReasonEscape;
  OnBattleEscapedEvent();
}

void RampageState::InvokePlayerDied() {
  Data.Reason = ReasonDie;
  OnPlayerDiedEvent();
}

}  // namespace minigames
