#include "game/core/time/worker.h"

#include "engine/base/errors.h"
#include "game/core/time/coroutine_handler.h"
#include "game/core/time/worker_settings.h"

namespace core {

using engine::Routine;
using engine::Wait;

Worker::Worker(ICoroutineHandler* coroutines, const WorkerSettings* settings)
    : _coroutines(coroutines), _settings(settings), _timer(settings ? settings->rate : 0) {}

Worker::~Worker() { Stop(); }

void Worker::Start() {
  if (!_settings || !_settings->enabled || _active || !_coroutines) return;
  if (_coroutine) _coroutines->StopCoroutine(_coroutine);
  _active = true;
  _coroutine = _coroutines->StartCoroutine(Loop(this));
}

void Worker::Stop() {
  if (!_settings || !_settings->enabled || !_active) return;
  if (_coroutine && _coroutines) _coroutines->StopCoroutine(_coroutine);
  _coroutine = {};
  _active = false;
}

// A failing callback costs its own turn only.
Routine Worker::Call(WorkerCallback callback, std::string name) {
  Routine routine;
  try {
    if (callback) routine = callback();
    co_yield std::move(routine);
  } catch (...) {
    engine::LogError("[Worker] " + name, std::current_exception());
  }
}

// A worker stopped by one of its own callbacks ends at its next wait.
Routine Worker::Loop(engine::Ref<Worker> self) {
  co_yield Call(self->_onStarted, self->_settings->workerName);
  while (self && self->_active) {
    co_yield Call(self->_onPreProcess, self->_settings->workerName);
    co_yield Wait::Seconds(self->_timer);
    co_yield Call(self->_onProcess, self->_settings->workerName);
  }
}

}  // namespace core
