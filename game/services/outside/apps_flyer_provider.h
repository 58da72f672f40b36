#pragma once
// Starts the service that attributes installations, and tells it what every paid advert has brought.

#include "engine/base/object.h"
#include "game/core/base/forward.h"
#include "game/services/adverts/advert_events.h"

namespace services {

class AppsFlyerServiceComponent;
class Journal;

class AppsFlyerProvider : public engine::Tracked {
 public:
  AppsFlyerProvider(AppsFlyerServiceComponent* component, AppsFlyerServiceData* data,
                    core::RegistrationProvider& registration, MaxSdkProvider* const& network,
                    Journal& journal)
      : _component(component),
        _data(data),
        _registrationProvider(registration),
        _network(network),
        _journal(journal) {}
  void Initialize(AdvertsProvider& adverts);
  void AddListeners();
  void RemoveListeners();
  void Dispose() {}

  void OnAdPaid(const AdEvent& advert);

 private:
  AppsFlyerServiceComponent* _component;
  AppsFlyerServiceData* _data;
  core::RegistrationProvider& _registrationProvider;
  MaxSdkProvider* const& _network;  // built later than this one
  Journal& _journal;
  AdvertsProvider* _advertProvider = nullptr;
};

}  // namespace services
