#pragma once

#include "game/core/forward.h"
#include "game/state/save_machine.h"

namespace profile {

// Not built yet: there are no votes.
class VoteProvider {
 public:
  VoteProvider(core::SessionTimerProvider&, VoteServiceData*, state::Storage<state::VoteStorage>&) {}
  void Initialize(services::AdvertsProvider&) {}
  void Dispose() {}
};

}  // namespace profile
