#pragma once

#include "engine/async/task.h"
#include "engine/base/errors.h"

namespace core {

class TaskExtension {
 public:
  // Calls the action with the finished task, however it ended. The result ends with the action.
  template <class T, class Action>
  static engine::Task<> ContinueWithOnMainThread(engine::Task<T> task, Action action) {
    if (task.IsEmpty()) throw engine::ArgumentError("There is no task to continue: task");
    engine::TaskSource<> end;
    task.Then([task, action, end]() mutable {
      try {
        action(task);
        end.TryFinish();
      } catch (...) {
        end.TryFail(std::current_exception());
      }
    });
    return end.Task();
  }
};

}  // namespace core
