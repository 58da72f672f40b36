#pragma once

#include "game/core/base/forward.h"

namespace ui {

class ReceiveItemScreen;
class RewardUnlockToastScreen;

// Not built yet: received items and rewards are not shown.
class UIServiceProvider {
 public:
  UIServiceProvider(ReceiveItemScreen*, RewardUnlockToastScreen*) {}
  void Init(state::InventoryMachine&, state::EventMachine&, core::TimeScaleProvider&,
            services::AdvertsProvider&, pets::ProgressionProvider&, machines::ArcadeProvider&) {}
  void AddListeners() {}
  void RemoveListeners() {}
};

}  // namespace ui
