#pragma once
// For spawns that nobody awaits: their failures are reported, a cancellation is not.

#include "engine/async/routine.h"
#include "engine/async/task.h"
#include "game/core/diagnostics/crash_logger.h"

namespace npc {

struct SpawnTasks {
  template <class T>
  static void Observe(engine::Task<T> task) {
    Watch(std::move(task)).Forget();
  }
  // The same for a routine that goes on when the task has ended, however it did.
  template <class T>
  static engine::Routine Wait(engine::Task<T> task) {
    Observe(task);
    while (!task.IsDone()) co_yield engine::Wait::Frame();
  }

 private:
  template <class T>
  static engine::Task<> Watch(engine::Task<T> task) {
    try {
      co_await task;
    } catch (...) {
      core::CrashLogger::LogException(std::current_exception());
    }
  }
};

}  // namespace npc
