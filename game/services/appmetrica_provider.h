#pragma once

#include "game/core/base/forward.h"

namespace services {

// Not built yet: paid adverts are not reported.
class AppmetricaProvider {
 public:
  void Initialize(AdvertsProvider&, AnalyticsProvider&) {}
  void AddListeners() {}
  void RemoveListeners() {}
  void Dispose() {}
};

}  // namespace services
