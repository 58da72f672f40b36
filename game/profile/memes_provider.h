#pragma once

#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace state {
struct MemesData;
}  // namespace state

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
