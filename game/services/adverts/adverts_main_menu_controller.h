#pragma once
// Shows the full-screen adverts that the main menu's screens ask for.

#include <string>

#include "game/services/adverts/adverts_provider.h"

namespace services {

class AdvertsMainMenuController : public engine::Tracked {
 public:
  explicit AdvertsMainMenuController(AdvertsProvider& advertsProvider) : _advertsProvider(advertsProvider) {}
  void AddListeners() {
    _advertsProvider.OnInterstitialRequestedEvent.Add(this, &AdvertsMainMenuController::OnRequested);
  }
  void RemoveListeners() {
    _advertsProvider.OnInterstitialRequestedEvent.Remove(this, &AdvertsMainMenuController::OnRequested);
  }

 private:
  void OnRequested(const std::string& placement) { _advertsProvider.TriggerInterstitial(placement); }
  AdvertsProvider& _advertsProvider;
};

}  // namespace services
