#pragma once
// The one place that stops and restarts game time. Any number of callers may hold a pause; time goes on when the last
// of them has let go. Pair each Pause with one Play.

#include "engine/base/event.h"

namespace core {

class TimeScaleProvider : public engine::Tracked {
 public:
  engine::Event<> OnBeforePauseEvent;
  engine::Event<> OnPauseEvent;  // raised before the count rises
  engine::Event<> OnPlayEvent;

  void Pause();
  void Play();
  void ForcePlay();  // lets go of every pause at once
  bool Paused() const { return _pausesCount > 0; }
  int PauseCount() const { return _pausesCount; }

 private:
  int _pausesCount = 0;
};

}  // namespace core
