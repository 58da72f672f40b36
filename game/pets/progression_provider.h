#pragma once

#include "game/core/base/forward.h"

namespace pets {

// Not built yet: tokens unlock no steps of the progression trees.
class ProgressionProvider {
 public:
  ProgressionProvider(ProgressionServiceData*, state::SaveMachine&, shop::ShopProvider&,
                      state::CountersProvider&) {}
  void Initialize(state::InventoryMachine&, state::EventMachine&) {}
  // The tokens that a reward is worth.
  int GetTokens(int tokens) const { return tokens; }
  void AddListeners() {}
  void RemoveListeners() {}
};

}  // namespace pets
