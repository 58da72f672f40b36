/*
 * Turns events and advert revenue into JSON entries of the journal. Until Initialize has marked
 * the service as started, LogEvent gathers events in _events; the first call after that sends them
 * in their order and then its own. Both paths end in SendMessageAppMetrica, which builds the
 * parameters at the time of sending. Revenue has no such queue.
 */
#include "game/services/outside/app_metrica_analytics_provider.h"

#include <fmt/format.h>

#include <array>

#include "engine/data/json.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/core/time/registration_provider.h"
#include "game/services/ad_revenue.h"
#include "game/services/journal.h"
#include "game/services/outside/appmetica_service_component.h"

namespace services {
namespace {

// The service sends what it has gathered at once after these.
constexpr std::array<const char*, 6> ImportantEvents = {"game_start",  "start_playing",        "main_menu",
                                                        "config_load", "gameplay_after_ready", "ping_result"};

// The type tag says which field holds the value; a type not listed here is read as text.
engine::Json GetParameterValue(const Param& param) {
  switch (param.ParameterType) {
    case EventParamType::Long:
      return param.LongValue;
    case EventParamType::Int:
      return param.IntValue;
    case EventParamType::Double:
      return param.DoubleValue;
    default:
      return param.StringValue;
  }
}

// The common values go first, and the first of a name counts.
engine::Json GetParameterDictionary(const Event& ev) {
  engine::Json all = ev.ExtraParams.ToDictionary();
  auto add = [&](const Param& param) {
    // With level = 3 among the common values, an event's own level = 5 is left out and 3 is sent.
    // The same holds for a name that comes twice in the array.
    if (!all.Find(param.ParameterName)) all.Set(param.ParameterName, GetParameterValue(param));
  };
  if (ev.ParamSource == ParamSource::One) add(ev.Parameter);
  if (ev.ParamSource == ParamSource::Array) {
    for (const Param& param : ev.Parameters) add(param);
  }
  return all;
}

// Text is taken as it is because Write would put it in quotes; numbers and the like become their
// JSON form, so 5 gives "5".
std::string TextOf(const engine::Json& value) { return value.IsText() ? value.AsText() : value.Write(); }

}  // namespace

// The id is read once, here, so a later change of it in the registration isn't seen. A null
// component is allowed and leaves the key empty.
AppMetricaAnalyticsProvider::AppMetricaAnalyticsProvider(core::RegistrationProvider& registration,
                                                         AppmeticaServiceComponent* component,
                                                         Journal& journal)
    : _id(registration.GetId()), _appKey(component ? component->apiKey : ""), _journal(journal) {}

void AppMetricaAnalyticsProvider::Initialize() {
  try {
    _journal.Write(Journal::AppMetrica, "SetUserProfileID", _id);
    engine::Json config = engine::Json::Map();
    config.Set("CrashReporting", false);
    config.Set("NativeCrashReporting", false);
    config.Set("SessionTimeout", 60);
    config.Set("DataSendingEnabled", true);
    config.Set("RevenueAutoTrackingEnabled", true);
    // Comes last because LogEvent stops queueing once this is done, so the profile id is noted
    // ahead of the events. If something throws earlier, the service stays unstarted and events go
    // on waiting.
    _journal.Start(Journal::AppMetrica, "Activate", config.Write());  // without the key, which is a secret
  } catch (...) {
    core::CrashLogger::LogException(std::current_exception());
  }
}

void AppMetricaAnalyticsProvider::LogEvent(const Event& ev) {
  {
    // The check, the push and the emptying share one lock. Otherwise two threads could both send
    // the queue, or an event could join it just after it was emptied and wait for the next call.
    std::lock_guard lock(_mutex);
    if (!_journal.IsStarted(Journal::AppMetrica)) {
      _events.push_back(ev);
      return;
    }
    for (const Event& earlier : _events) SendMessageAppMetrica(earlier);
    _events.clear();
  }
  SendMessageAppMetrica(ev);
}

void AppMetricaAnalyticsProvider::SendMessageAppMetrica(const Event& ev) {
  _journal.Write(Journal::AppMetrica, "ReportEvent", ev.Name, GetParameterDictionary(ev).Write());
  for (const char* important : ImportantEvents) {
    // The whole name must match: game_start is followed by a second entry, SendEventsBuffer, while
    // game_start_2 is not.
    if (ev.Name == important) _journal.Write(Journal::AppMetrica, "SendEventsBuffer");
  }
}

void AppMetricaAnalyticsProvider::LogAdRevenue(AdRevenue adRevenue, const engine::Json& parameters) {
  if (!_journal.IsStarted(Journal::AppMetrica)) return;
  // The loops below dereference the payload, so it has to exist even when the caller gave none.
  if (!adRevenue.Payload) adRevenue.Payload.emplace();
  for (const auto& [name, value] : parameters.Members()) {
    // Here the later value wins, unlike in events: a parameter replaces a payload value of the
    // same name. A null is skipped and leaves that value alone.
    if (!value.IsNull()) (*adRevenue.Payload)[name] = TextOf(value);
  }
  engine::Json all = engine::Json::Map();
  all.Set("Revenue", adRevenue.Revenue);
  all.Set("Currency", adRevenue.Currency);
  all.Set("AdNetwork", adRevenue.AdNetwork);
  all.Set("AdType", engine::NameOf(adRevenue.AdType));
  all.Set("AdUnitId", adRevenue.AdUnitId);
  all.Set("AdPlacementName", adRevenue.AdPlacementName);
  all.Set("Precision", adRevenue.Precision);
  engine::Json payload = engine::Json::Map();
  for (const auto& [name, value] : *adRevenue.Payload) payload.Set(name, value);
  all.Set("Payload", std::move(payload));
  _journal.Write(Journal::AppMetrica, "ReportAdRevenue", adRevenue.AdPlacementName, all.Write());
}

}  // namespace services
