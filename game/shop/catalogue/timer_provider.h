#pragma once

#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace shop {

struct TimerStorage;

// Not built yet: no timers of products run.
class TimerProvider {
 public:
  TimerProvider(state::Storage<TimerStorage>&, TimerServiceData*, state::EventMachine&,
                core::SessionTimerProvider&) {}
  void AddListeners() {}
  void RemoveListeners() {}
};

}  // namespace shop
