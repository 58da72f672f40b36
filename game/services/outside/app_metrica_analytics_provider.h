#pragma once
// Sends every event with its common values to the metrics service. What comes before that is active waits, and leaves
// just before the first event after it. Callable from any thread.

#include <deque>
#include <mutex>
#include <string>

#include "game/core/base/forward.h"
#include "game/services/analytics_event.h"

namespace services {

struct AdRevenue;
class AppmeticaServiceComponent;
class Journal;

class AppMetricaAnalyticsProvider {
 public:
  AppMetricaAnalyticsProvider(core::RegistrationProvider& registration, AppmeticaServiceComponent* component,
                              Journal& journal);
  void Initialize();  // activates the service

  void LogEvent(const Event& ev);
  // Lost while the service is not active.
  void LogAdRevenue(AdRevenue adRevenue, const engine::Json& parameters);

 private:
  void SendMessageAppMetrica(const Event& ev);

  const std::string _id, _appKey;
  Journal& _journal;
  std::mutex _mutex;
  std::deque<Event> _events;
};

}  // namespace services
