#pragma once

#include "game/core/forward.h"
#include "game/state/save_machine.h"

namespace core {

// Not built yet: nobody is asked for consent, so none is given.
class ConsentProvider {
 public:
  ConsentProvider(services::MaxSdkProvider&, state::Storage<state::ConsentData>&, ConsentServiceData*) {}
  void Initialize() {}
  void RequireConsent() {}
  bool IsResolved() const { return false; }
  bool AllowDataCollection() const { return false; }
  void Dispose() {}
};

}  // namespace core
