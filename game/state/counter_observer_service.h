#pragma once

#include "game/core/forward.h"

namespace state {

// Not built yet: nothing new is counted.
class CounterObserverService {
 public:
  CounterObserverService(CountersProvider&, passes::DailyQuestsProvider*) {}
  void AddListeners() {}
  void RemoveListeners() {}
};

}  // namespace state
