#pragma once
// Tells the metrics service what every paid advert has brought.

#include "engine/base/object.h"
#include "game/core/base/forward.h"
#include "game/services/adverts/advert_events.h"

namespace services {

enum class AdType;

class AppmetricaProvider : public engine::Tracked {
 public:
  void Initialize(AdvertsProvider& adverts, AnalyticsProvider& analytics);
  void AddListeners();
  void RemoveListeners();
  void Dispose() {}

  void OnAdPaid(const AdEvent& advert);
  static AdType GetAdType(AdFormatType format);

 private:
  AdvertsProvider* _advertProvider = nullptr;
  AnalyticsProvider* _analyticsProvider = nullptr;
};

}  // namespace services
