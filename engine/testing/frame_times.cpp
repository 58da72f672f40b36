#include "engine/testing/frame_times.h"

#include <algorithm>
#include <ctime>

#include "engine/base/errors.h"
#include "engine/scene/component.h"
#include "engine/scene/node.h"

namespace engine::test {
namespace {

double ThreadMilliseconds() {
  timespec now{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
  return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

class Stopwatch : public Component {
 public:
  explicit Stopwatch(std::vector<double>* times) : _times(times) {}
  void OnUpdate() override {
    double now = ThreadMilliseconds();
    if (_last > 0) _times->push_back(now - _last);
    _last = now;
  }

 private:
  std::vector<double>* _times;
  double _last = 0;
};

}  // namespace

FrameTimes::FrameTimes() : _stopwatch(Node::Create("Stopwatch")) {
  _stopwatch->AddComponent<Stopwatch>(&_times);
}

FrameTimes::~FrameTimes() {
  if (_stopwatch) _stopwatch->SetActive(false);
}

double FrameTimes::Percentile(int percent) const {
  if (_times.empty()) throw InvalidOperation("No frame has been timed.");
  std::vector<double> sorted = _times;
  std::ranges::sort(sorted);
  return sorted[std::min(sorted.size() * size_t(percent) / 100, sorted.size() - 1)];
}

}  // namespace engine::test
