#pragma once

#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace shop {

struct GiftsStorage;

// Not built yet: no gifts are given.
class GiftsProvider {
 public:
  GiftsProvider(state::InventoryMachine&, state::PlayerProvider&, state::Storage<GiftsStorage>&,
                GiftsServiceData*, state::EventMachine&) {}
  void Initialize(ShopProvider&, TimerProvider&) {}
  void AddListeners() {}
  void RemoveListeners() {}
};

}  // namespace shop
