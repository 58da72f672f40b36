#include "engine/app/frame_pacer.h"

#include <algorithm>
#include <thread>

namespace engine {

double FramePacer::WaitForNext(int frameRate, bool displayWaits) {
  if (frameRate > 0) {
    // A little early when the display waits too, or every second picture would miss its turn.
    std::chrono::duration<double> length((displayWaits ? 0.9 : 1.0) / frameRate);
    // From when the last frame was due, so that small delays don't add up; after a long one the beat starts
    // anew.
    _due = std::max(_due + std::chrono::duration_cast<Clock::duration>(length), _last);
    std::this_thread::sleep_until(_due);
  }
  Clock::time_point now = Clock::now();
  if (frameRate <= 0) _due = now;
  double seconds = std::chrono::duration<double>(now - _last).count();
  _last = now;
  return seconds;
}

}  // namespace engine
