#pragma once

#include "game/core/base/forward.h"
#include "game/services/outside/facebook_service_component.h"

namespace services {

// Tells the social network that the game has started.
class FacebookProvider {
 public:
  FacebookProvider(FacebookServiceComponent* component, Journal& journal)
      : _component(component), _journal(journal) {}
  void Initialize() { _component->Initialize(_journal); }

 private:
  FacebookServiceComponent* _component;
  Journal& _journal;
};

}  // namespace services
