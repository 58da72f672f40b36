#pragma once
// Work that need not run every frame: pre-process, a wait of `rate` seconds of game time, process, and again.

#include <functional>
#include <string>

#include "engine/async/routine.h"
#include "engine/base/object.h"

namespace core {

class ICoroutineHandler;
class WorkerSettings;

class Worker : public engine::Tracked {
 public:
  // Returns a routine to wait for, or an empty one: then the loop goes on in the next frame.
  using WorkerCallback = std::function<engine::Routine()>;

  Worker(ICoroutineHandler* coroutines, const WorkerSettings* settings);
  ~Worker();

  void SetStartedCallback(WorkerCallback callback) { _onStarted = std::move(callback); }
  void SetPreProcessCallback(WorkerCallback callback) { _onPreProcess = std::move(callback); }
  void SetProcessCallback(WorkerCallback callback) { _onProcess = std::move(callback); }

  bool IsActive() const { return _active; }
  void Start();
  void Stop();

 private:
  static engine::Routine Loop(engine::Ref<Worker> self);
  static engine::Routine Call(WorkerCallback callback, std::string name);

  ICoroutineHandler* _coroutines;
  const WorkerSettings* _settings;
  float _timer;  // seconds; fixed at construction
  bool _active = false;
  engine::RoutineHandle _coroutine;
  WorkerCallback _onStarted, _onPreProcess, _onProcess;
};

}  // namespace core
