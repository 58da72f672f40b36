#pragma once
// Reports that belong together: a family listens to what features raise and turns it into named reports. An error in
// one of them reaches the log, never the feature that raised the event.
//
//   class PingReports : public EventFamily {
//    public:
//     PingReports(AnalyticsProvider& provider, PingPongProvider& pings) : EventFamily(provider), _pings(pings) {}
//     void AddListeners() override { Listen(_pings.OnPingResultReceived, &PingReports::OnPingResultReceived); }
//
// Those of the whole run stand in AnalyticsProvider::Initialize, those of the city in AnalyticsHandler::Init.

#include <functional>
#include <utility>
#include <vector>

#include "engine/base/event.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/services/analytics_provider.h"

namespace services {

class EventFamily : public engine::Tracked {
 public:
  explicit EventFamily(AnalyticsProvider& provider) : _provider(provider) {}
  virtual ~EventFamily() = default;
  virtual void AddListeners() = 0;
  // Takes out exactly what Listen has put in; the sources must still be there.
  void RemoveListeners() {
    for (auto& remove : std::exchange(_subscriptions, {})) remove();
  }

 protected:
  template <class... Args, class Work>
  void Listen(engine::Event<Args...>& event, Work work) {
    const int number = event.Add(this, [work](Args... args) {
      try {
        work(args...);
      } catch (...) {
        core::CrashLogger::LogException(std::current_exception());
      }
    });
    _subscriptions.push_back([&event, number] { event.Remove(number); });
  }
  template <class... Args, class Class, class... Params>
  void Listen(engine::Event<Args...>& event, void (Class::*method)(Params...)) {
    Listen(event, [this, method](Args... args) { (static_cast<Class*>(this)->*method)(args...); });
  }

  AnalyticsProvider& _provider;

 private:
  std::vector<std::function<void()>> _subscriptions;
};

}  // namespace services
