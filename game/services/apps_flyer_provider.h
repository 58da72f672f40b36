#pragma once

#include "game/core/base/forward.h"

namespace services {

class AppsFlyerServiceComponent;

// Not built yet: installations are not attributed.
class AppsFlyerProvider {
 public:
  AppsFlyerProvider(AppsFlyerServiceComponent*, AppsFlyerServiceData*, core::RegistrationProvider&) {}
  void Initialize(AdvertsProvider&) {}
  void AddListeners() {}
  void RemoveListeners() {}
  void Dispose() {}
};

}  // namespace services
