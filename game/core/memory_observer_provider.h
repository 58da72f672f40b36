#pragma once

#include "game/core/forward.h"

namespace core {

// Not built yet: low memory changes nothing.
class MemoryObserverProvider {
 public:
  void AddListeners() {}
  void RemoveListeners() {}
  bool IsLowMemory() const { return false; }
};

}  // namespace core
