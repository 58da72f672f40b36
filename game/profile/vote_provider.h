#pragma once

#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace profile {

struct VoteStorage;

// Not built yet: there are no votes.
class VoteProvider {
 public:
  VoteProvider(core::SessionTimerProvider&, VoteServiceData*, state::Storage<VoteStorage>&) {}
  void Initialize(services::AdvertsProvider&) {}
  void Dispose() {}
};

}  // namespace profile
