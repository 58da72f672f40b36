#pragma once
// Spreads spawning over frames: the queues that share a budget start one request a frame between them, and none while
// another is under way.

#include <deque>
#include <functional>

#include "engine/async/routine.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/core/time/coroutine_handler.h"

namespace npc {

class FrameSpawnBudget {
 public:
  bool TryAcquire() {
    int frame = engine::TheClock().FrameCount();
    if (_busy || _processedFrame == frame) return false;
    _busy = true;
    _processedFrame = frame;
    return true;
  }
  void Release() { _busy = false; }  // this frame stays spent

 private:
  int _processedFrame = -1;
  bool _busy = false;
};

template <class T>
class FrameSpawnQueue : public engine::Tracked {
 public:
  using Work = std::function<engine::Task<>(T)>;

  FrameSpawnQueue(core::ICoroutineHandler& coroutines, Work process, FrameSpawnBudget& budget)
      : _coroutines(coroutines), _process(std::move(process)), _budget(budget) {}

  int Count() const { return int(_items.size()) + (_isProcessing ? 1 : 0); }
  void Enqueue(T item) {
    _items.push_back(std::move(item));
    if (!std::exchange(_isRunning, true)) _coroutines.StartCoroutine(Process(this));
  }
  void ClearPending() { _items.clear(); }  // the one under way goes on

 private:
  static engine::Routine Process(engine::Ref<FrameSpawnQueue> self) {
    for (;;) {
      co_yield engine::Wait::Frame();
      // Asked anew in every frame of the wait for the budget: the queue may be cleared meanwhile.
      if (!self || self->_items.empty()) break;
      if (!self->_budget.TryAcquire()) continue;

      engine::Task<> task = self->StartNext();
      while (!task.IsDone()) co_yield engine::Wait::Frame();
      if (task.IsFailed()) core::CrashLogger::LogException(task.Error());
      if (!self) break;
      self->_budget.Release();
      self->_isProcessing = false;
    }
    if (self) self->_isRunning = false;
  }

  engine::Task<> StartNext() {
    _isProcessing = true;
    T item = std::move(_items.front());
    _items.pop_front();
    try {
      engine::Task<> task = _process(std::move(item));
      return task.IsEmpty() ? engine::Task<>::Done() : task;
    } catch (...) {
      return engine::Task<>::Failed(std::current_exception());
    }
  }

  std::deque<T> _items;
  core::ICoroutineHandler& _coroutines;
  Work _process;
  FrameSpawnBudget& _budget;
  bool _isRunning = false, _isProcessing = false;
};

}  // namespace npc
