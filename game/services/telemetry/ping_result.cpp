#include "game/services/telemetry/ping_result.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numeric>

namespace services {

static int Rounded(float milliseconds) { return int(std::nearbyint(double(milliseconds))); }

PingResult::PingResult(const std::vector<float>& times) {
  if (times.empty()) return;
  std::vector<float> sorted = times;
  std::sort(sorted.begin(), sorted.end());
  const int count = int(sorted.size());
  auto percentile = [&](float share) {
    return Rounded(sorted[size_t(std::clamp(int(std::ceil(float(count) * share)) - 1, 0, count - 1))]);
  };
  Avg = Rounded(std::accumulate(times.begin(), times.end(), 0.0f) / float(count));
  P50 = percentile(0.5f);
  P95 = percentile(0.95f);
}

PingEventData::PingEventData(const PingResult& result) {
  auto inSteps = [](int milliseconds) { return std::min(500, Rounded(float(milliseconds) / 10) * 10); };
  Avg = inSteps(result.Avg);
  P50 = inSteps(result.P50);
  P95 = inSteps(result.P95);
  SuccessRate = float(result.Success) / float(result.Sent);
  ErrorRate = float(result.Errors) / float(result.Sent);
  LastError = result.LastError;
  if (result.Success < result.Errors || result.P50 == 0) return;
  constexpr int kLevels[] = {60, 100, 150, 200, 250};  // milliseconds, the most of levels 1 to 5
  Level = 1 + int(std::lower_bound(std::begin(kLevels), std::end(kLevels), result.P50) - std::begin(kLevels));
}

}  // namespace services
