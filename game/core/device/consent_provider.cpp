#include "game/core/device/consent_provider.h"

#include "engine/app/application.h"
#include "engine/engine.h"
#include "game/core/device/consent_data.h"
#include "game/core/device/service_data.h"
#include "game/services/adverts/max_sdk_provider.h"
#include "game/state/storage/storage.h"

namespace core {

ConsentProvider::ConsentProvider(services::MaxSdkProvider& maxSdkProvider,
                                 state::Storage<ConsentData>& storage, ConsentServiceData* data)
    : _maxSdkProvider(maxSdkProvider), _storage(storage), _data(data) {
  _maxSdkProvider.Sdk().OnInitializedEvent.Add(this, &ConsentProvider::OnInitialized);
}

void ConsentProvider::Initialize() {
  _storage.TryLoad();
  OnConsentUpdated();
}
void ConsentProvider::RequireConsent() { _maxSdkProvider.Initialize(); }
void ConsentProvider::ChangeConsent() { _maxSdkProvider.ChangeChoice(); }
void ConsentProvider::Dispose() {
  _maxSdkProvider.Sdk().OnInitializedEvent.Remove(this, &ConsentProvider::OnInitialized);
}

bool ConsentProvider::IsResolved() const { return _maxSdkProvider.Sdk().IsInitialized(); }
bool ConsentProvider::AllowAdsPersonalization() const {
  return _maxSdkProvider.Sdk().IsUserConsent() && _storage.GetData().AllowAdsPersonalization();
}
bool ConsentProvider::AllowDataCollection() const {
  return _maxSdkProvider.Sdk().IsUserConsent() && _storage.GetData().AllowDataCollection();
}

void ConsentProvider::AcceptTerms(bool accepted) { _storage.GetData().SetAccepted(accepted); }
void ConsentProvider::SetAdsPersonalizationState(bool allowed) {
  _storage.GetData().SetAllowPersonalization(allowed);
}
void ConsentProvider::SetDataCollectionState(bool allowed) {
  _storage.GetData().SetAllowDataCollection(allowed);
}
void ConsentProvider::Save() {
  _storage.Flush();
  OnConsentUpdated();
}

bool ConsentProvider::HasPrivacyPolicy() const { return !_data->privacyUrl.empty(); }
void ConsentProvider::OpenPrivacyPolicy() { engine::TheApplication().OpenUrl(_data->privacyUrl); }
void ConsentProvider::OpenTermsOfService() { engine::TheApplication().OpenUrl(_data->termsUrl); }

}  // namespace core
