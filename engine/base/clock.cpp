#include "engine/base/clock.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <ctime>

namespace engine {
namespace {
// After a hang the world goes on where it was instead of catching up.
constexpr double kLongestFrame = 1.0 / 3.0;
}  // namespace

double Clock::Now() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

void Clock::Advance(double seconds) {
  _unscaledDelta = float(seconds);
  _unscaledTime += seconds;
  double scaled = std::min(seconds, kLongestFrame) * _scale;
  _delta = float(scaled);
  _time += scaled;
  _owed += scaled;
  ++_frame;
}

int Clock::TakeSteps() {
  int steps = int(std::floor(_owed / _fixedDelta + 1e-6));
  _owed = std::max(0.0, _owed - steps * double(_fixedDelta));
  _stepFraction = float(std::min(1.0, _owed / _fixedDelta));
  return steps;
}

void Clock::BeginStep() {
  _stepTime += _fixedDelta;
  _inStep = true;
}
void Clock::EndStep() { _inStep = false; }

double Clock::RealTime() const { return _simulated ? _unscaledTime : Now() - _realStart; }

int64_t Clock::UnixMilliseconds() const {
  if (_simulated) return _simulatedStart * 1000 + int64_t(_unscaledTime * 1000);
  return std::chrono::duration_cast<std::chrono::milliseconds>(
             std::chrono::system_clock::now().time_since_epoch())
      .count();
}

int Clock::LocalOffsetSeconds(int64_t atUnixSeconds) const {
  if (_simulated) return _simulatedOffset;
  std::time_t time = std::time_t(atUnixSeconds);
  std::tm local{};
  localtime_r(&time, &local);
  return int(local.tm_gmtoff);
}

void Clock::Simulate(int64_t unixSecondsNow, int localOffsetSeconds) {
  _simulated = true;
  _simulatedStart = unixSecondsNow - int64_t(_unscaledTime);
  _simulatedOffset = localOffsetSeconds;
}

}  // namespace engine
