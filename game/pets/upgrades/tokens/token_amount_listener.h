#pragma once
// Each time that the tokens change, it looks anew which upgrades could be paid now: the screen marks them, and a number
// on the menu calls the player.

#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"

namespace state {
class InventorySlot;
}

namespace pets {

class TokenAmountListener {
 public:
  static constexpr const char* CounterId = "progressions.cnt";
  void Init(state::InventorySettings& settings, ProgressionProvider& progression,
            state::CountersProvider& counters);
  void Dispose() { _listening.Clear(); }

 private:
  void OnInventoryChanged(state::InventorySlot& slot);
  void CheckConditions();
  state::InventorySettings* _settings = nullptr;
  ProgressionProvider* _progression = nullptr;
  state::CountersProvider* _counters = nullptr;
  core::Subscriptions _listening;
};

}  // namespace pets
