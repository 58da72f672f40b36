#include "game/state/modes/exploration_state.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"

namespace state {
namespace {

float Now() { return engine::TheClock().Time(); }

}  // namespace

float ExplorationState::GetWalkingDuration() const { return _isWalking ? Now() - _walkingStartTime : 0; }
float ExplorationState::GetDrivingDuration() const { return _isDriving ? Now() - _drivingStartTime : 0; }

void ExplorationState::OnEnterState() {
  _walkingStartTime = _drivingStartTime = 0;
  _isWalking = _isDriving = false;
  BaseState::OnEnterState();
}

void ExplorationState::Walk() {
  if (_isWalking) return;
  _walkingStartTime = Now();
  _isWalking = true;
  _isDriving = false;
  OnWalkingEvent();
}

void ExplorationState::Drive() {
  if (_isDriving) return;
  _drivingStartTime = Now();
  _isWalking = false;
  _isDriving = true;
  OnDrivingEvent();
}

float ExplorationState::PausedTime() const {
  return _pausedTime + (_isPause || _readsMap ? Now() - _countedUntil : 0);
}

void ExplorationState::CountPause() {
  _pausedTime = PausedTime();
  _countedUntil = Now();
}

void ExplorationState::SetReadsMap(bool reads) {
  CountPause();
  _readsMap = reads;
}

void ExplorationState::Pause(PlayerPauseType type) {
  if (_isPause) return;
  CountPause();
  _isPause = true;
  _pauseStartTime = Now();
  OnPauseEvent(type);
}

void ExplorationState::UnPause() {
  _unPauseOnReturn = false;
  if (!_isPause) return;
  // Of a pause that is older than the walk or drive, only the common part counts.
  auto leaveOut = [this](float& start) { start += Now() - std::max(_pauseStartTime, start); };
  if (_isWalking) leaveOut(_walkingStartTime);
  if (_isDriving) leaveOut(_drivingStartTime);
  CountPause();
  _isPause = false;
  _pauseStartTime = 0;
  OnUnPauseEvent();
}

}  // namespace state
