#pragma once
// Calls the frame's callbacks of all active components, in order.

#include <memory>
#include <vector>

#include "engine/base/object.h"

namespace engine {

class Component;

class Ticker {
 public:
  enum Phase { kUpdate, kFixedUpdate, kAnimation, kLateUpdate, kPhases };
  void Add(Component& component);
  void Remove(Component& component);
  // OnStarted of those that became active since the last call.
  void RunStarts();
  void Run(Phase phase);

 private:
  struct Entry {
    Component* component;  // null once removed
    int order;
  };
  std::vector<Entry> _lists[kPhases];
  std::vector<Component*> _joining[kPhases], _starting;
};

}  // namespace engine
