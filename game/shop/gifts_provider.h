#pragma once

#include "game/core/forward.h"
#include "game/state/save_machine.h"

namespace shop {

// Not built yet: no gifts are given.
class GiftsProvider {
 public:
  GiftsProvider(state::InventoryMachine&, state::PlayerProvider&, state::Storage<state::GiftsStorage>&,
                GiftsServiceData*, state::EventMachine&) {}
  void Initialize(ShopProvider&, TimerProvider&) {}
  void AddListeners() {}
  void RemoveListeners() {}
};

}  // namespace shop
