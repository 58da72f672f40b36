#pragma once

#include "game/core/forward.h"
#include "game/state/save_machine.h"

namespace shop {

// Not built yet: no timers of products run.
class TimerProvider {
 public:
  TimerProvider(state::Storage<state::TimerStorage>&, TimerServiceData*, state::EventMachine&,
                core::SessionTimerProvider&) {}
  void AddListeners() {}
  void RemoveListeners() {}
};

}  // namespace shop
