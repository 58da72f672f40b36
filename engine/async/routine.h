#pragma once
// Frame-stepped routines: long actions written from top to bottom, hosted by an object and ended with it.
//
//   Routine Blink(Ref<Lamp> lamp) {            // parameters by value or Ref
//     for (int i = 0; i < 3; ++i) {
//       lamp->Toggle();
//       co_yield Wait::Seconds(0.2f);
//     }
//     co_yield Fade(lamp);                     // another routine, run to its end first
//   }
//   StartCoroutine(Blink(this));               // in a component; runs at once up to its first wait
//
// An error of an inner routine comes out of the co_yield that waited for it; one that nobody catches is logged and
// ends the whole routine.

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <vector>

#include "engine/async/task.h"
#include "engine/base/object.h"

namespace engine {

class Clock;
class Wait;

class [[nodiscard]] Routine {
 public:
  struct promise_type;
  using Handle = std::coroutine_handle<promise_type>;

  Routine() = default;  // nothing to do; a wait for it takes a frame
  Routine(Routine&& other) noexcept : _handle(std::exchange(other._handle, nullptr)) {}
  Routine& operator=(Routine&& other) noexcept {
    std::swap(_handle, other._handle);
    return *this;
  }
  ~Routine() {
    if (_handle) _handle.destroy();
  }
  explicit operator bool() const { return bool(_handle); }

 private:
  friend class Routines;
  explicit Routine(Handle handle) : _handle(handle) {}
  Handle _handle;
};

// What a routine waits for.
class Wait {
 public:
  static Wait Frame() { return {}; }
  static Wait Seconds(float seconds) { return Wait(Kind::Scaled, seconds); }        // game time
  static Wait RealSeconds(float seconds) { return Wait(Kind::Unscaled, seconds); }  // goes on in a pause
  static Wait Step() { return Wait(Kind::Step, 0); }
  static Wait EndOfFrame() { return Wait(Kind::EndOfFrame, 0); }
  static Wait Until(std::function<bool()> condition) {
    Wait wait(Kind::Until, 0);
    wait._condition = std::move(condition);
    return wait;
  }
  // Until the task is done, however it ends.
  template <class T>
  static Wait For(Task<T> task) {
    return Until([task = std::move(task)] { return task.IsDone(); });
  }
  Wait(Routine routine) : _kind(Kind::Routine), _routine(std::move(routine)) {}

 private:
  friend class Routines;
  friend struct Routine::promise_type;
  enum class Kind { Frame, Scaled, Unscaled, Step, EndOfFrame, Until, Routine };
  Wait() = default;
  Wait(Kind kind, float seconds) : _kind(kind), _seconds(seconds) {}
  Kind _kind = Kind::Frame;
  float _seconds = 0;
  std::function<bool()> _condition;
  engine::Routine _routine;
};

struct Routine::promise_type {
  Wait wait;
  std::exception_ptr error;       // what ended this one
  std::exception_ptr innerError;  // what ended the one it waited for
  struct Yield {
    promise_type& promise;
    bool await_ready() const noexcept { return false; }
    void await_suspend(std::coroutine_handle<>) const noexcept {}
    void await_resume() const {
      if (promise.innerError) std::rethrow_exception(std::exchange(promise.innerError, nullptr));
    }
  };
  Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
  std::suspend_always initial_suspend() const noexcept { return {}; }
  std::suspend_always final_suspend() const noexcept { return {}; }
  Yield yield_value(Wait next) {
    wait = std::move(next);
    return {*this};
  }
  void return_void() {}
  void unhandled_exception() { error = std::current_exception(); }
};

struct RoutineHandle {
  int number = 0;
  explicit operator bool() const { return number != 0; }
  bool operator==(const RoutineHandle&) const = default;
};

// All routines of the running engine.
class Routines {
 public:
  explicit Routines(Clock& clock);
  ~Routines();

  // The host ends it by its death; without one it runs until its end.
  RoutineHandle Start(Routine routine, const Tracked* host);
  // Ends it at once, also from within itself. An old or empty handle does nothing.
  void Stop(RoutineHandle handle);
  void StopAll(const Tracked& host);
  void StopAll();
  bool IsRunning(RoutineHandle handle) const;

  // For the frame loop.
  enum class Moment { Update, Step, EndOfFrame };
  void Run(Moment moment);

 private:
  struct Running;
  void Advance(Running& running);
  bool IsDue(const Running& running, Moment moment) const;
  void Sweep();

  Clock& _clock;
  std::vector<std::unique_ptr<Running>> _running;
  int _last = 0, _depth = 0;
};

}  // namespace engine
