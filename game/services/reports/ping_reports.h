/*
 * Forwards each ping result it receives to analytics as one "ping_result" event, with the measured
 * values taken over unchanged except for two rates, which become text.
 */
#pragma once

#include <fmt/format.h>

#include "game/services/reports/event_family.h"
#include "game/services/telemetry/ping_pong_provider.h"
#include "game/services/telemetry/ping_result.h"

namespace services {

class PingReports : public EventFamily {
 public:
  PingReports(AnalyticsProvider& provider, PingPongProvider& pings) : EventFamily(provider), _pings(pings) {}
  // Nothing is reported until this has been called; the constructor only stores the reference.
  void AddListeners() override { Listen(_pings.OnPingResultReceived, &PingReports::OnPingResultReceived); }

 private:
  // The two rates are sent as text with one decimal, so 98.76 becomes "98.8", while the
  // percentiles and the average keep the type they have in the data.
  void OnPingResultReceived(const PingEventData& data) {
    _provider.LogEvent("ping_result", {{"title", data.Dc},
                                       {"subtitle", data.Method},
                                       {"currency", data.Currency},
                                       {"p50", data.P50},
                                       {"p95", data.P95},
                                       {"avg", data.Avg},
                                       {"success_rate", fmt::format("{:.1f}", data.SuccessRate)},
                                       {"errors_rate", fmt::format("{:.1f}", data.ErrorRate)},
                                       {"error_code", data.LastError},
                                       {"level", data.Level}});
  }
  // Held by reference, so the provider of the pings must outlive this object.
  PingPongProvider& _pings;
};

}  // namespace services
