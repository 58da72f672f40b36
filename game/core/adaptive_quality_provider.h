#pragma once

#include "game/core/forward.h"

namespace core {

// Not built yet: the quality does not follow the frame rate.
class AdaptiveQualityProvider {
 public:
  explicit AdaptiveQualityProvider(SettingsProvider&) {}
  void Initialize() {}
  void AddListeners() {}
  void RemoveListeners() {}
  bool IsBannedEnabled() const { return true; }  // the advert banner may show
};

}  // namespace core
