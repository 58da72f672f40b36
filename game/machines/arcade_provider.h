#pragma once

#include "game/core/base/forward.h"

namespace machines {

// Not built yet: the arcade cabinet has no games.
class ArcadeProvider {
 public:
  ArcadeProvider(ArcadeMachineServiceData*, state::SaveMachine&) {}
  void Initialize(state::InventoryMachine&, state::EventMachine&) {}
};

}  // namespace machines
