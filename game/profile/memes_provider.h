#pragma once

#include "game/core/forward.h"
#include "game/state/save_machine.h"

namespace profile {

// Not built yet: no meme cards are found.
class MemesProvider {
 public:
  MemesProvider(state::Storage<state::MemesData>&, MemesData*) {}
  void Initialize(core::ProviderContainer&, services::AdvertsProvider&, state::EventMachine&,
                  state::InventoryMachine&) {}
  void AddListeners() {}
  void RemoveListeners() {}
};

}  // namespace profile
