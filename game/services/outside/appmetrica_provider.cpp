/*
 * Turns each paid advert into an AdRevenue and hands it to the analytics provider. Initialize has
 * to come before AddListeners, which uses the adverts provider without checking it, and
 * RemoveListeners must name the same object and method to undo that.
 */
#include "game/services/outside/appmetrica_provider.h"

#include "game/services/ad_revenue.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/services/analytics_provider.h"

namespace services {

void AppmetricaProvider::Initialize(AdvertsProvider& adverts, AnalyticsProvider& analytics) {
  _advertProvider = &adverts;
  _analyticsProvider = &analytics;
}

void AppmetricaProvider::AddListeners() {
  _advertProvider->OnAdPaidEvent.Add(this, &AppmetricaProvider::OnAdPaid);
}
void AppmetricaProvider::RemoveListeners() {
  // Without Initialize there is nothing to unsubscribe from, so the call does nothing.
  if (_advertProvider) _advertProvider->OnAdPaidEvent.Remove(this, &AppmetricaProvider::OnAdPaid);
}

// Only rewarded and interstitial adverts are told apart; any other format counts as a banner.
AdType AppmetricaProvider::GetAdType(AdFormatType format) {
  return format == AdFormatType::Rewarded       ? AdType::Rewarded
         : format == AdFormatType::Interstitial ? AdType::Interstitial
                                                : AdType::Banner;
}

void AppmetricaProvider::OnAdPaid(const AdEvent& advert) {
  AdRevenue revenue;
  revenue.Revenue = advert.Revenue;
  revenue.Precision = advert.RevenuePrecision;
  revenue.AdNetwork = advert.NetworkName;
  revenue.AdType = GetAdType(advert.AdFormatType);
  revenue.AdUnitId = advert.AdUnitIdentifier;
  revenue.AdPlacementName = advert.Placement;
  // These have no field of their own in the record, so they go along as named extras.
  revenue.Payload = {{"dsp_name", advert.DspName},
                     {"creative_id", advert.CreativeIdentifier},
                     {"network_placement", advert.NetworkPlacement}};
  _analyticsProvider->LogAdRevenue(std::move(revenue));
}

}  // namespace services
