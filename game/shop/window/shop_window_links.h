#pragma once

#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace shop {

struct GiftsStorage;

// What the pages of the shop's window work with.
struct ShopWindowLinks {
  ShopProvider& shop;
  state::PlayerProvider& player;
  ui::PreviewProvider& preview;
  state::InventoryMachine& inventory;
  state::EventMachine& events;
  TimerProvider& timers;
  state::CountersProvider& counters;
  core::SessionTimerProvider& session;
  state::Storage<GiftsStorage>& gifts;
};

}  // namespace shop
