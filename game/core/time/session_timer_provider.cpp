#include "game/core/time/session_timer_provider.h"

#include "engine/base/clock.h"
#include "engine/engine.h"

namespace core {

void SessionTimerProvider::UpdateFrame() {
  float passed = engine::TheClock().UnscaledDeltaTime();
  for (float* timer : {&_time, &_timerHalfMinute, &_timerTick, &_timerSecond}) *timer += passed;
  if (_timerSecond >= Tick) {
    _timerSecond -= Tick;  // only seconds make up for a long frame
    OnSessionSecondChangedEvent();
  }
  if (_timerTick >= TickInSeconds) {
    _timerTick = 0;
    OnSessionTimerTickEvent();
  }
  if (_timerHalfMinute >= SecondsInHalfMinute) {
    _timerHalfMinute = 0;
    OnSessionTimerHalfMinuteTick();
  }
  if (_time >= SecondsInMinute) {
    ++_minutes;
    _time = 0;
    OnSessionMinuteChangedEvent(_minutes);
  }
}

}  // namespace core
