#pragma once
// What happens when the device runs out of memory.

#include <limits>

#include "engine/async/task.h"
#include "engine/base/event.h"

namespace core {

class MemoryObserverProvider : public engine::Tracked {
 public:
  static constexpr float WeakCleanupInterval = 30;  // seconds between two clean-ups

  void AddListeners();
  void RemoveListeners();
  void OnLowMemory();
  bool IsLowMemory() const { return _isLowMemory; }  // it has happened in this run
  engine::Event<> OnLowMemoryEvent;                  // the first time

  // The device's memory in megabytes, to whole gigabytes.
  static float GetTotalMemoryRounded();

 private:
  static engine::Task<> CleanUpWeakDevice(engine::Ref<MemoryObserverProvider> self);
  float _lastWeakCleanupTime = -std::numeric_limits<float>::infinity();
  bool _isLowMemory = false;
};

}  // namespace core
