#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"

namespace services {

// Not built yet: no advert network stands behind it. It starts, so that the questions of consent are settled.
class MaxSdkServiceComponent : public engine::Component {
 public:
  engine::Event<> OnInitializedEvent;
  bool IsInitialized() const { return _isInitialized; }
  // What the player has answered; true when never asked.
  bool IsUserConsent() const { return true; }
  void StartSdk() {
    if (std::exchange(_isInitialized, true)) return;
    OnInitializedEvent();
  }

 private:
  bool _isInitialized = false;
};

}  // namespace services
