#pragma once

#include "game/core/base/forward.h"

namespace services {

class AppmeticaServiceComponent;

// Not built yet: events are not sent to the metrics service.
class AppMetricaAnalyticsProvider {
 public:
  AppMetricaAnalyticsProvider(core::RegistrationProvider&, AppmeticaServiceComponent*) {}
  void Initialize() {}
};

}  // namespace services
