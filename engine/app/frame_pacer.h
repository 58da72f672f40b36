#pragma once
// Keeps the frames of a run at an even distance on the real clock.

#include <chrono>

namespace engine {

class FramePacer {
 public:
  // Sleeps until the next frame is due and returns the seconds since the last one. `frameRate` is frames per
  // second at most; 0 or less: no limit. With `displayWaits` the display keeps the beat, and this only holds
  // back what is early.
  double WaitForNext(int frameRate, bool displayWaits);

 private:
  using Clock = std::chrono::steady_clock;
  Clock::time_point _last = Clock::now(), _due = _last;
};

}  // namespace engine
