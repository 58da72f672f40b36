/*
 * Keeps the count and the clock of one run. The two optionals are its state: start data means
 * started, finish data means over, and entering clears both for a new run.
 */
#include "game/minigames/states/collector_state.h"

#include "game/state/modes/play_time.h"

namespace minigames {

float CollectorState::RemainingTime() const {
  if (!_startData) return 0;
  return std::max(0.0f, _startData->TimeLimit - (state::PlayTime() - _startData->StartTime));
}

void CollectorState::OnEnterState() {
  _collectedCount = 0;
  _startData.reset();
  _finishData.reset();
  BaseState::OnEnterState();
}

void CollectorState::OnStartCollecting(const CollectorStartData& data) {
  if (IsCollectingStarted()) return;
  _startData = data;
  OnStartCollectingEvent(data);
}

void CollectorState::OnCollect(const CollectorCollectData& data) {
  if (!IsCollectingActive() || IsAllCollected() || IsTimeOut()) return;
  // Moving the start on adds time: a limit of 3, one second gone and a bonus of 5 leave 3 - (1 -
  // 5) = 7.
  _startData->StartTime += data.BonusTime;
  _collectedCount = std::min(_collectedCount + data.Delta, _startData->CurrentMaximum);
  OnCollectEvent(data);
}

void CollectorState::OnFinishCollecting(const CollectorFinishData& data) {
  if (!IsCollectingActive()) return;
  _finishData = data;
  OnFinishCollectingEvent(data);
}

}  // namespace minigames
