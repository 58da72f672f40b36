#include "game/state/modes/wanted_state.h"

#include <cstdint>

#include "engine/base/clock.h"
#include "engine/engine.h"

namespace state {

void WantedState::OnEnterState() {
  _level = MinLevel;
  BaseState::OnEnterState();
  OnLevelUpdated(_level);
}

void WantedState::OnExitState() {
  _lastLevel = _level;
  _level = 0;
  _arrest = {};
  _vanish = {};
  BaseState::OnExitState();
  OnLevelUpdated(0);
}

void WantedState::Enter(Zone& zone, engine::Event<>& entered, engine::Event<float>& updated) {
  if (zone.isActive) return;
  zone = {0, engine::TheClock().Time(), true};
  entered();
  updated(0);
}

void WantedState::Exit(Zone& zone, engine::Event<>& left, engine::Event<float>& updated) {
  if (!zone.isActive) return;
  zone.percent = 0;
  zone.isActive = false;
  left();
  updated(0);
}

void WantedState::OnArrestPercentUpdated(float value) {
  _arrest.percent = value;
  OnArrestPercentUpdatedEvent(value);
}

void WantedState::OnVanishPercentUpdated(float value) {
  _vanish.percent = value;
  OnVanishPercentUpdatedEvent(value);
}

void WantedState::OnLevelIncremented(int value) {
  int64_t level = int64_t(_level) + value;
  if (level < MinLevel || level > MaxLevel) return;
  _level = int(level);
  OnLevelUpdated(_level);
}

}  // namespace state
