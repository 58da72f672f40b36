/*
 * Starts the attribution service through its component and notes each paid advert in the journal
 * as JSON. Initialize goes first, as it stores the adverts provider; until then adding or removing
 * listeners does nothing.
 */
#include "game/services/outside/apps_flyer_provider.h"

#include "engine/data/json.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/services/adverts/max_sdk_provider.h"
#include "game/services/journal.h"
#include "game/services/outside/apps_flyer_service_component.h"

namespace services {

void AppsFlyerProvider::Initialize(AdvertsProvider& adverts) {
  _advertProvider = &adverts;
  // Both the component and the data are dereferenced here, so neither may be null.
  _component->Initialize(*_data, _registrationProvider, _journal);
}

void AppsFlyerProvider::AddListeners() {
  if (_advertProvider) _advertProvider->OnAdPaidEvent.Add(this, &AppsFlyerProvider::OnAdPaid);
}
void AppsFlyerProvider::RemoveListeners() {
  if (_advertProvider) _advertProvider->OnAdPaidEvent.Remove(this, &AppsFlyerProvider::OnAdPaid);
}

void AppsFlyerProvider::OnAdPaid(const AdEvent& advert) {
  engine::Json more = engine::Json::Map();
  // _network refers to the owner's pointer and is read only now, so it sees a provider built after
  // this object. That pointer must be set before the first paid advert arrives.
  more.Set("country", _network->Sdk().Network().GetSdkConfiguration().CountryCode);
  more.Set("ad_unit", advert.AdUnitIdentifier);
  more.Set("ad_type", advert.AdFormat);
  more.Set("placement", advert.SdkPlacement);
  more.Set("networkPlacement", advert.NetworkPlacement);
  engine::Json all = engine::Json::Map();
  all.Set("monetizationNetwork", advert.NetworkName);
  all.Set("mediationNetwork", "ApplovinMax");
  // The currency is fixed and the revenue is passed on as it came, with no conversion.
  all.Set("currency", "USD");
  all.Set("revenue", advert.Revenue);
  all.Set("additionalParameters", std::move(more));
  _journal.Write(Journal::AppsFlyer, "logAdRevenue", advert.NetworkName, all.Write());
}

}  // namespace services
