#pragma once
// What becomes of adverts: from the request to the reward.

#include <string>

#include "game/services/adverts/advert_events.h"
#include "game/services/reports/event_family.h"

namespace services {

class AdvertReports : public EventFamily {
 public:
  AdvertReports(AnalyticsProvider& provider, AdvertsProvider& adverts, FirebaseAnalyticsProvider& firebase)
      : EventFamily(provider), _adverts(adverts), _firebase(firebase) {}
  void AddListeners() override;

 private:
  void OnInterstitialStarted(const std::string& unit, const std::string& placement);
  void OnRewardedFallback(const AdFallbackEvent& fallback);
  void OnInterstitialComplete(const AdCompleteEvent& event);
  void OnRewardedStarted(const std::string& unit, const std::string& placement);
  void OnRewardedComplete(const AdCompleteEvent& event);
  void OnRewardedCanceled(const AdCancelEvent& event);
  void OnRewardedPaid(const AdPaidEvent& event);
  void OnRewardedFailed(const std::string& unit, int retryNumber, int errorCode);
  void OnInterstitialFailed(const std::string& unit, int retryNumber, int errorCode);
  void OnInterstitialNotReady(const std::string& placement, const std::string& reason);
  void OnInterstitialReady(const std::string& unit, int64_t leadSeconds, const std::string& source,
                           const std::string& network);
  void OnAdPaid(const AdEvent& advert);
  void LogInterstitialLifecycle(const char* eventName, const AdEvent& advert);
  void LogMilestone(const char* event, std::initializer_list<int> counts, const AdCompleteEvent& completed);

  AdvertsProvider& _adverts;
  FirebaseAnalyticsProvider& _firebase;
};

}  // namespace services
