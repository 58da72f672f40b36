#pragma once

#include "game/core/base/forward.h"

namespace services {

class TikTokServiceComponent;

// Not built yet: no video network is told of anything.
class TikTokProvider {
 public:
  TikTokProvider(TikTokServiceComponent*, TikTokServiceData*) {}
  void Initialize(core::ConsentProvider&) {}
  void Dispose() {}
};

}  // namespace services
