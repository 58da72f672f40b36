#pragma once
// Times every frame from now on, whoever makes the engine go. What counts is the processor time of the main thread:
// on the simulated clock a frame waits for the workers, which a player's frame never does.
//
//   FrameTimes frames;
//   driver.Follow(route);
//   Figure("drive_frame_p99", frames.Percentile(99), "ms");

#include <vector>

#include "engine/base/object.h"

namespace engine {
class Node;
}

namespace engine::test {

class FrameTimes {
 public:
  FrameTimes();
  ~FrameTimes();
  FrameTimes(const FrameTimes&) = delete;

  // Milliseconds. They throw before the first frame has ended.
  double Percentile(int percent) const;
  double Median() const { return Percentile(50); }
  double Worst() const { return Percentile(100); }
  const std::vector<double>& All() const { return _times; }  // in their order

 private:
  std::vector<double> _times;
  Ref<Node> _stopwatch;
};

}  // namespace engine::test
