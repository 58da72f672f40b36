#pragma once
// What an advert has brought, as the metrics service is told.

#include <map>
#include <optional>
#include <string>

#include "engine/data/enum.h"

namespace services {

ENGINE_ENUM(AdType, Banner, Interstitial, Rewarded);

struct AdRevenue {
  double Revenue = 0;
  std::string Currency = "USD";
  std::string AdNetwork, AdUnitId, AdPlacementName, Precision;
  ::services::AdType AdType = ::services::AdType::Banner;
  std::optional<std::map<std::string, std::string>> Payload;
};

}  // namespace services
