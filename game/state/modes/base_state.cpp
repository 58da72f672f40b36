#include "game/state/modes/base_state.h"

#include "engine/base/clock.h"
#include "engine/engine.h"

namespace state {

void BaseState::OnEnterState() {
  const engine::Clock& clock = engine::TheClock();
  _stateEnterTime = clock.Time();
  _stateEnterTimeUnscaled = clock.UnscaledTime();
  _isActive = true;
  OnEnterPrepareStateEvent();
  OnEnterStateEvent();
}

void BaseState::OnExitState() {
  const engine::Clock& clock = engine::TheClock();
  _stateDuration = clock.Time() - _stateEnterTime;
  _stateDurationUnscaled = clock.UnscaledTime() - _stateEnterTimeUnscaled;
  _isActive = false;
  OnExitPrepareStateEvent();
  OnExitStateEvent();
}

}  // namespace state
