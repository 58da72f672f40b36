#include "game/core/time/time_scale_provider.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"

namespace core {

void TimeScaleProvider::Pause() {
  OnBeforePauseEvent();
  engine::TheClock().SetTimeScale(0);
  OnPauseEvent();
  ++_pausesCount;
}

void TimeScaleProvider::Play() {
  _pausesCount = std::max(0, _pausesCount - 1);
  if (_pausesCount > 0) return;
  engine::TheClock().SetTimeScale(1);
  OnPlayEvent();
}

void TimeScaleProvider::ForcePlay() {
  _pausesCount = 0;
  engine::TheClock().SetTimeScale(1);
  OnPlayEvent();
}

}  // namespace core
