#include "engine/testing/frame_times.h"

#include <ctime>

#include "engine/scene/component.h"
#include "engine/scene/node.h"
#include "engine/testing/bench.h"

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

double FrameTimes::Percentile(int percent) const { return test::Percentile(_times, percent); }

}  // namespace engine::test
