/*
 * Passes calls through to the advert component and to nothing else; it holds a bare pointer and a
 * reference and owns neither, so both must outlive it, and Initialize supplies the registration
 * provider kept since construction.
 */
#pragma once

#include "game/core/base/forward.h"
#include "game/services/adverts/max_sdk_service_component.h"

namespace services {

// The advert network, for the services of the whole run.
class MaxSdkProvider {
 public:
  MaxSdkProvider(MaxSdkServiceComponent* component, core::RegistrationProvider& registration)
      : _component(component), _registrationProvider(registration) {}
  void Initialize() { _component->Initialize(_registrationProvider); }
  void ChangeChoice() { _component->ChangeChoice(); }
  void ShowDebugger() { _component->ShowDebugger(); }
  MaxSdkServiceComponent& Sdk() const { return *_component; }

 private:
  MaxSdkServiceComponent* _component;
  core::RegistrationProvider& _registrationProvider;
};

}  // namespace services
