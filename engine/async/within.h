#pragma once
// A wait for something that may never come.

#include "engine/async/task.h"

namespace engine {

// Ends with the task, however that ends, but after so many seconds of game time at the latest. Ask the task itself.
template <class T>
Task<> Within(Task<T> task, double seconds) {
  auto either = std::make_shared<TaskSource<>>();
  Task<> wait = either->Task();
  task.Then([either] { either->TryFinish(); });
  Scheduler::Current().After(seconds, TimeKind::Scaled, [either] { either->TryFinish(); });
  return wait;
}

}  // namespace engine
