#pragma once

#include "game/core/forward.h"
#include "game/state/save_machine.h"

namespace state {

// Not built yet: nothing new is counted.
class CountersProvider {
 public:
  CountersProvider(Storage<NotificationsCountersStorage>&, EventMachine&) {}
  void AddListeners() {}
  void RemoveListeners() {}
};

}  // namespace state
