#pragma once

#include "engine/base/log.h"
#include "game/core/base/forward.h"
#include "game/services/adverts/max_sdk_service_component.h"

namespace services {

// Not built yet: adverts and the dialog of consent.
class MaxSdkProvider {
 public:
  MaxSdkProvider(MaxSdkServiceComponent* component, core::RegistrationProvider&) : _component(component) {}
  void Initialize() {
    engine::log::Info("[MaxSdkService] MaxSdk initialization started");
    _component->StartSdk();
  }
  void ChangeChoice() { engine::log::Info("[MaxSdkService] Consent changing error: there is no dialog yet"); }
  MaxSdkServiceComponent& GetComponent() const { return *_component; }

 private:
  MaxSdkServiceComponent* _component;
};

}  // namespace services
