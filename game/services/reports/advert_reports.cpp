#include "game/services/reports/advert_reports.h"

#include <algorithm>

#include "game/services/adverts/adverts_provider.h"
#include "game/services/outside/firebase_analytics_provider.h"

namespace services {
namespace {

constexpr const char *ParamPlacement = "placement", *ParamUnit = "unit", *ParamIsRewarded = "is_rewarded",
                     *ParamRequestId = "request_id", *ParamCount = "count", *ParamErrorCode = "error_code",
                     *ParamReason = "reason", *ParamRevenue = "total_revenue", *ParamNetwork = "network",
                     *ParamValue = "value", *ParamCurrency = "currency";
constexpr int kMostRetries = 2;  // of a failing interstitial that are told

}  // namespace

void AdvertReports::AddListeners() {
  auto lifecycle = [this](const char* name) {
    return [this, name](const AdEvent& advert) { LogInterstitialLifecycle(name, advert); };
  };
  auto placement = [this](const char* name) {
    return [this, name](const std::string& where) { _provider.LogEvent(name, ParamPlacement, where); };
  };
  Listen(_adverts.OnInterstitialStartedEvent, &AdvertReports::OnInterstitialStarted);
  Listen(_adverts.OnRewardedFallbackEvent, &AdvertReports::OnRewardedFallback);
  Listen(_adverts.OnAdDisplayedEvent, lifecycle("int_displayed"));
  Listen(_adverts.OnAdHiddenEvent, lifecycle("int_hidden"));
  Listen(_adverts.OnAdClickedEvent, lifecycle("int_clicked"));
  Listen(_adverts.OnInterstitialCompleteEvent, &AdvertReports::OnInterstitialComplete);
  Listen(_adverts.OnRewardedStartedEvent, &AdvertReports::OnRewardedStarted);
  Listen(_adverts.OnRewardedCompleteEvent, &AdvertReports::OnRewardedComplete);
  Listen(_adverts.OnRewardedCanceledEvent, &AdvertReports::OnRewardedCanceled);
  Listen(_adverts.OnRewardedPaidEvent, &AdvertReports::OnRewardedPaid);
  Listen(_adverts.OnRewardedFailedEvent, &AdvertReports::OnRewardedFailed);
  Listen(_adverts.OnInterstitialFailedEvent, &AdvertReports::OnInterstitialFailed);
  Listen(_adverts.OnInterstitialNotReadyEvent, &AdvertReports::OnInterstitialNotReady);
  Listen(_adverts.OnInterstitialReadyEvent, &AdvertReports::OnInterstitialReady);
  Listen(_adverts.OnAdPaidEvent, &AdvertReports::OnAdPaid);
  Listen(_adverts.OnInterstitialStartedUninitializedEvent, placement("int_started_uninitialized"));
  Listen(_adverts.OnRewardedStartedUninitializedEvent, placement("rv_started_uninitialized"));
}

// --- interstitials -------------------------------------------------------------------------------------------------

void AdvertReports::OnInterstitialStarted(const std::string& unit, const std::string& placement) {
  _provider.LogEvent("int_started", {{ParamPlacement, placement},
                                     {ParamUnit, unit},
                                     {ParamIsRewarded, int(_adverts.IsRewardedInterstitial())},
                                     {ParamRequestId, _adverts.InterstitialRequestId()}});
}

void AdvertReports::LogInterstitialLifecycle(const char* eventName, const AdEvent& advert) {
  if (advert.AdFormatType != AdFormatType::Interstitial) return;
  _provider.LogEvent(eventName, {{ParamPlacement, advert.Placement},
                                 {ParamUnit, advert.AdUnitIdentifier},
                                 {ParamIsRewarded, int(advert.IsRewarded)},
                                 {ParamRequestId, advert.RequestId},
                                 {ParamNetwork, advert.NetworkName},
                                 {ParamValue, advert.Revenue},
                                 {ParamCurrency, advert.AdCurrency}});
}

void AdvertReports::OnInterstitialComplete(const AdCompleteEvent& event) {
  _provider.LogEvent("int_completed", {{ParamPlacement, event.Placement},
                                       {ParamIsRewarded, int(event.IsRewarded)},
                                       {ParamRequestId, event.RequestId},
                                       {ParamUnit, event.Unit},
                                       {ParamCount, event.Count},
                                       {ParamRevenue, event.Revenue}});
  LogMilestone("int_viewed_", {2, 3, 4}, event);
}

// One that didn't appear is still the present request; one that didn't load never was.
void AdvertReports::OnInterstitialFailed(const std::string& unit, int retryNumber, int errorCode) {
  if (retryNumber > kMostRetries) return;
  const bool wasShown = retryNumber < 0;
  _provider.LogEvent("int_failed", {{ParamUnit, unit},
                                    {ParamIsRewarded, int(wasShown && _adverts.IsRewardedInterstitial())},
                                    {ParamRequestId, wasShown ? _adverts.InterstitialRequestId() : ""},
                                    {ParamPlacement, wasShown ? _adverts.InterstitialPlacement() : ""},
                                    {ParamErrorCode, errorCode},
                                    {ParamCount, retryNumber}});
}

void AdvertReports::OnInterstitialNotReady(const std::string& placement, const std::string& reason) {
  _provider.LogEvent("int_not_ready", {{ParamPlacement, placement}, {ParamReason, reason}});
}

void AdvertReports::OnInterstitialReady(const std::string& unit, int64_t leadSeconds,
                                        const std::string& source, const std::string& network) {
  _provider.LogEvent(
      "int_ready", {{ParamUnit, unit}, {"lead_s", leadSeconds}, {"source", source}, {ParamNetwork, network}});
}

// --- with a reward -------------------------------------------------------------------------------------------------

void AdvertReports::OnRewardedStarted(const std::string& unit, const std::string& placement) {
  _provider.LogEvent("rv_started", {{ParamPlacement, placement}, {ParamUnit, unit}});
}

void AdvertReports::OnRewardedFallback(const AdFallbackEvent& fallback) {
  _provider.LogEvent("rv_fallback", {{ParamRequestId, fallback.RequestId},
                                     {ParamPlacement, fallback.Placement},
                                     {ParamUnit, fallback.Unit},
                                     {ParamIsRewarded, 1},
                                     {"action", fallback.Action},
                                     {ParamReason, fallback.Reason},
                                     {ParamErrorCode, fallback.ErrorCode},
                                     {"duration", double(fallback.Duration)}});
}

void AdvertReports::OnRewardedComplete(const AdCompleteEvent& event) {
  if (event.IsRewarded) return;  // told as an interstitial
  _provider.LogEvent("rv_completed", {{ParamPlacement, event.Placement},
                                      {ParamCount, event.Count},
                                      {ParamRevenue, event.Revenue},
                                      {ParamUnit, event.Unit}});
  LogMilestone("rv_viewed_", {3, 4, 5}, event);
}

void AdvertReports::OnRewardedCanceled(const AdCancelEvent& event) {
  _provider.LogEvent("rv_canceled",
                     {{ParamPlacement, event.Placement}, {ParamUnit, event.Unit}, {"paid", int(event.Paid)}});
}

void AdvertReports::OnRewardedPaid(const AdPaidEvent& event) {
  _provider.LogEvent("rv_paid",
                     {{ParamPlacement, event.Placement}, {ParamCount, event.Count}, {ParamUnit, event.Unit}});
}

void AdvertReports::OnRewardedFailed(const std::string& unit, int retryNumber, int errorCode) {
  _provider.LogEvent("rv_failed",
                     {{ParamUnit, unit}, {ParamErrorCode, errorCode}, {ParamCount, retryNumber}});
}

// --- to the second back-end alone, whatever the player allows -----------------------------------------------------

void AdvertReports::OnAdPaid(const AdEvent& advert) {
  LogInterstitialLifecycle("int_paid", advert);
  std::vector<Param> values = {{"ad_platform", advert.AdPlatform},
                               {"ad_source", advert.NetworkName},
                               {"ad_unit_name", advert.AdUnitIdentifier},
                               {"ad_format", advert.AdFormat},
                               {ParamValue, advert.Revenue},
                               {ParamCurrency, advert.AdCurrency}};
  _firebase.LogEvent(Event("ad_impression", std::move(values)));
}

void AdvertReports::LogMilestone(const char* event, std::initializer_list<int> counts,
                                 const AdCompleteEvent& completed) {
  if (std::ranges::find(counts, completed.Count) == counts.end()) return;
  _firebase.LogEvent(
      Event(event + std::to_string(completed.Count), std::vector<Param>{{ParamValue, completed.Revenue}}));
}

}  // namespace services
