#include "game/services/adverts/interstitial_requests.h"

#include <algorithm>

namespace services {

void InterstitialRequests::Remember(const InterstitialRequestPtr& request,
                                    const InterstitialRequestPtr& current) {
  if (_all.size() >= Limit) {
    auto oldest = _all.end();
    for (auto it = _all.begin(); it != _all.end(); ++it) {
      const bool isFree = *it != current && !(*it)->CounterHidden;
      if (isFree && (oldest == _all.end() || (*it)->RequestedAt < (*oldest)->RequestedAt)) oldest = it;
    }
    if (oldest != _all.end()) _all.erase(oldest);
  }
  for (InterstitialRequestPtr& known : _all) {
    if (known->Unit == request->Unit && known->SdkPlacement == request->SdkPlacement) {
      known = request;
      return;
    }
  }
  _all.push_back(request);
}

InterstitialRequestPtr InterstitialRequests::Find(const std::string& unit,
                                                  const std::string& sdkPlacement) const {
  auto found = std::ranges::find_if(_all, [&](const InterstitialRequestPtr& request) {
    return request->Unit == unit && request->SdkPlacement == sdkPlacement;
  });
  return found == _all.end() ? nullptr : *found;
}

}  // namespace services
