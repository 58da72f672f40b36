#pragma once
// What the player has agreed to. The advert network asks and keeps the answer; the game's own privacy screen
// can only narrow it.

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace core {

struct ConsentData;

class ConsentProvider : public engine::Tracked {
 public:
  ConsentProvider(services::MaxSdkProvider& maxSdkProvider, state::Storage<ConsentData>& storage,
                  ConsentServiceData* data);
  void Initialize();
  void RequireConsent();  // starts the network, which asks the player if it must
  void ChangeConsent();   // asks again
  void Dispose();

  engine::Event<> OnConsentUpdated;  // the answers may be others now
  bool IsResolved() const;           // the network has started
  bool AllowAdsPersonalization() const;
  bool AllowDataCollection() const;

  // For the privacy screen; Save keeps them.
  void AcceptTerms(bool accepted);
  void SetAdsPersonalizationState(bool allowed);
  void SetDataCollectionState(bool allowed);
  void Save();
  bool HasPrivacyPolicy() const;  // it has an address
  void OpenPrivacyPolicy();
  void OpenTermsOfService();

 private:
  void OnInitialized() { OnConsentUpdated(); }

  services::MaxSdkProvider& _maxSdkProvider;
  state::Storage<ConsentData>& _storage;
  ConsentServiceData* _data;
};

}  // namespace core
