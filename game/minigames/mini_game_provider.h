#pragma once

#include "game/core/base/forward.h"

namespace minigames {

// Not built yet: there are no jobs.
class MiniGameProvider {
 public:
  explicit MiniGameProvider(MiniGameServiceData*) {}
  void Initialize(state::SaveMachine&, state::PlayerProvider&, services::AdvertsProvider&) {}
};

}  // namespace minigames
