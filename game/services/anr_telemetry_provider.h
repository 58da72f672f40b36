#pragma once

#include "game/core/base/forward.h"

namespace services {

// Not built yet: nobody watches for stalls, and earlier ends of the process are not reported.
class AnrTelemetryProvider {
 public:
  explicit AnrTelemetryProvider(core::ProviderContainer&) {}
  void Initialize(AnalyticsProvider&) {}
  void Tick() {}
  void OnPause(bool paused) { (void)paused; }
  void ReportExitInfo() {}
  void Dispose() {}
};

}  // namespace services
