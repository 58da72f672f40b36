#pragma once
// The clock of the session: it runs on unscaled time, so also in a pause, from the first scene on.

#include "engine/base/event.h"

namespace core {

class SessionTimerProvider : public engine::Tracked {
 public:
  static constexpr float Tick = 1, TickInSeconds = 10, SecondsInHalfMinute = 30, SecondsInMinute = 60;

  // Each is raised at most once a frame.
  engine::Event<> OnSessionSecondChangedEvent;
  engine::Event<> OnSessionTimerTickEvent;  // every 10 s
  engine::Event<> OnSessionTimerHalfMinuteTick;
  engine::Event<int> OnSessionMinuteChangedEvent;  // minutes so far

  void UpdateFrame();
  int GetMinutes() const { return _minutes; }

 private:
  int _minutes = 0;
  float _time = 0, _timerHalfMinute = 0, _timerTick = 0, _timerSecond = 0;
};

}  // namespace core
