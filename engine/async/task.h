#pragma once
// Awaitable tasks. A Task starts at once and runs up to its first unfinished await; awaiting a finished one goes on
// without a pause. Copies share one result, kept for good; any number may await it. Main thread only, but for
// OnWorker's own work.
//
//   Task<int> Count(std::string key) {            // parameters by value: the caller's may be gone at the first await
//     co_await Delay(0.5, TimeKind::Unscaled);
//     co_return 3;
//   }
//
// A failure that nobody has looked at is written to the log when the last copy goes. After every await, test the
// objects you hold: they may be gone. Never make a coroutine of a lambda that captures.

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/async/scheduler.h"

namespace engine {

class CancellationToken;

namespace detail {

enum class TaskStatus { Pending, Succeeded, Failed, Cancelled };

struct TaskStateBase {
  TaskStatus status = TaskStatus::Pending;
  std::exception_ptr error;
  bool observed = false;
  std::vector<std::coroutine_handle<>> awaiting;
  std::vector<std::function<void()>> callbacks;

  TaskStateBase() = default;
  TaskStateBase(const TaskStateBase&) = delete;
  ~TaskStateBase();
  bool IsDone() const { return status != TaskStatus::Pending; }
  void Fail(std::exception_ptr why);  // Cancelled when `why` is a cancellation
  void Complete();                    // resumes those who wait, in order
  void Abandon();                     // it will never end: ends those who wait
  void Rethrow();
  void Wait();  // blocks, running what other threads post
};

template <class T>
struct TaskState : TaskStateBase {
  std::optional<T> value;
};
template <>
struct TaskState<void> : TaskStateBase {};

template <class T>
struct TaskPromise;

}  // namespace detail

template <class T = void>
class [[nodiscard]] Task {
 public:
  using promise_type = detail::TaskPromise<T>;
  using State = detail::TaskState<T>;

  Task() = default;  // empty; see IsEmpty
  explicit Task(std::shared_ptr<State> state) : _state(std::move(state)) {}

  bool IsEmpty() const { return !_state; }
  bool IsDone() const { return _state && _state->IsDone(); }
  bool IsSucceeded() const { return _state && _state->status == detail::TaskStatus::Succeeded; }
  bool IsFailed() const { return _state && _state->status == detail::TaskStatus::Failed; }
  bool IsCancelled() const { return _state && _state->status == detail::TaskStatus::Cancelled; }
  // The error of a failed or cancelled task, else null.
  std::exception_ptr Error() const {
    if (!_state) return nullptr;
    _state->observed = true;
    return _state->error;
  }
  // The result of a finished task; rethrows its error.
  decltype(auto) Result() const {
    _state->Rethrow();
    if constexpr (!std::is_void_v<T>) return static_cast<const T&>(*_state->value);
  }
  // Blocks until it is done. Only for work on other threads: frames do not go on meanwhile.
  decltype(auto) Wait() const {
    _state->Wait();
    return Result();
  }
  // Called when it is done, at once if it is; look at the task to see how it ended.
  void Then(std::function<void()> callback) const {
    if (_state->IsDone()) {
      callback();
    } else {
      _state->callbacks.push_back(std::move(callback));
    }
  }
  // Starts it and lets it go; a failure reaches the log.
  void Forget() const {}

  auto operator co_await() const {
    struct Awaiter {
      std::shared_ptr<State> state;
      bool await_ready() const { return state->IsDone(); }
      void await_suspend(std::coroutine_handle<> waiting) { state->awaiting.push_back(waiting); }
      T await_resume() {
        state->Rethrow();
        if constexpr (!std::is_void_v<T>) return *state->value;
      }
    };
    return Awaiter{_state};
  }

  static Task Done()
    requires std::is_void_v<T>
  {
    auto state = std::make_shared<State>();
    state->status = detail::TaskStatus::Succeeded;
    return Task(std::move(state));
  }
  template <class U>
  static Task Done(U&& value) {
    auto state = std::make_shared<State>();
    state->value = std::forward<U>(value);
    state->status = detail::TaskStatus::Succeeded;
    return Task(std::move(state));
  }
  static Task Failed(std::exception_ptr error) {
    auto state = std::make_shared<State>();
    state->Fail(std::move(error));
    return Task(std::move(state));
  }

 private:
  std::shared_ptr<State> _state;
};

// A task that is finished by hand. The first end counts; Try... tells whether it was this one. When the last copy of
// the source goes before any end, those who await the task are ended too.
template <class T = void>
class TaskSource {
 public:
  TaskSource() : _end(std::make_shared<End>()) {}
  engine::Task<T> Task() const { return engine::Task<T>(_end->state); }
  template <class... U>
  bool TryFinish(U&&... value) {
    static_assert(sizeof...(U) == (std::is_void_v<T> ? 0 : 1));
    auto state = _end->state;
    if (state->IsDone()) return false;
    if constexpr (!std::is_void_v<T>) state->value.emplace(std::forward<U>(value)...);
    state->status = detail::TaskStatus::Succeeded;
    state->Complete();
    return true;
  }
  bool TryFail(std::exception_ptr error) {
    auto state = _end->state;
    if (state->IsDone()) return false;
    state->Fail(std::move(error));
    state->Complete();
    return true;
  }
  bool TryCancel();

 private:
  struct End {
    std::shared_ptr<detail::TaskState<T>> state = std::make_shared<detail::TaskState<T>>();
    ~End() {
      if (!state->IsDone()) state->Abandon();
    }
  };
  std::shared_ptr<End> _end;
};

std::exception_ptr MakeCancelled();
template <class T>
bool TaskSource<T>::TryCancel() {
  return TryFail(MakeCancelled());
}

// --- waits ---------------------------------------------------------------------------------------------------------

struct MomentAwaiter {
  Scheduler::Moment moment;
  bool await_ready() const { return false; }
  void await_suspend(std::coroutine_handle<> waiting) { Scheduler::Current().At(moment, waiting); }
  void await_resume() const {}
};
// The next frame, after the components' updates.
inline MomentAwaiter NextFrame() { return {Scheduler::Moment::Update}; }
inline MomentAwaiter AfterStep() { return {Scheduler::Moment::AfterStep}; }
inline MomentAwaiter EndOfFrame() { return {Scheduler::Moment::EndOfFrame}; }

Task<> Delay(double seconds, TimeKind kind = TimeKind::Scaled);
// Ends as cancelled as soon as the token is.
Task<> Delay(double seconds, TimeKind kind, CancellationToken token);
Task<> WaitUntil(std::function<bool()> condition);
Task<> WaitUntil(std::function<bool()> condition, CancellationToken token);

// Waits for all of them; then the first error, in the order given, counts.
Task<> WhenAll(std::vector<Task<>> tasks);
// The index of the first that is done, however it ended.
Task<int> WhenAny(std::vector<Task<>> tasks);

// Runs the work on a worker thread; the task ends on the main thread.
template <class Work>
auto OnWorker(Work work) -> Task<std::invoke_result_t<Work>> {
  using T = std::invoke_result_t<Work>;
  auto source = std::make_shared<TaskSource<T>>();
  Task<T> task = source->Task();
  Scheduler& scheduler = Scheduler::Current();
  scheduler.OnWorker([source = std::move(source), work = std::move(work), &scheduler]() mutable {
    std::function<void()> end;
    try {
      if constexpr (std::is_void_v<T>) {
        work();
        end = [source] { source->TryFinish(); };
      } else {
        auto value = std::make_shared<T>(work());
        end = [source, value] { source->TryFinish(std::move(*value)); };
      }
    } catch (...) {
      end = [source, error = std::current_exception()] { source->TryFail(error); };
    }
    source.reset();  // the last copy goes on the main thread
    scheduler.Post(std::move(end));
  });
  return task;
}

// --- cancellation --------------------------------------------------------------------------------------------------

class CancellationToken {
 public:
  CancellationToken() = default;  // never cancelled
  bool IsCancelled() const { return _state && _state->cancelled; }
  void ThrowIfCancelled() const;
  // Called once, at the cancellation (at once if it has been); 0 when it never will be.
  int Register(std::function<void()> callback) const;
  void Unregister(int number) const;

 private:
  friend class CancellationSource;
  struct State {
    bool cancelled = false;
    int last = 0;
    std::vector<std::pair<int, std::function<void()>>> callbacks;
    void Cancel();
  };
  std::shared_ptr<State> _state;
};

class CancellationSource {
 public:
  CancellationSource();
  // Cancelled as soon as one of these is.
  explicit CancellationSource(const std::vector<CancellationToken>& linked);
  ~CancellationSource();  // does not cancel
  CancellationSource(const CancellationSource&) = delete;
  CancellationSource& operator=(const CancellationSource&) = delete;
  CancellationToken Token() const { return _token; }
  bool IsCancelled() const { return _token.IsCancelled(); }
  void Cancel();
  // Cancels, then goes on with a fresh token.
  void Renew();

 private:
  CancellationToken _token;
  std::vector<std::pair<CancellationToken, int>> _links;
};

// --- the coroutine's own side --------------------------------------------------------------------------------------

namespace detail {

struct TaskFinal {
  bool await_ready() const noexcept { return false; }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> self) noexcept {
    auto state = std::move(self.promise().state);
    self.destroy();  // first the locals go, then those who wait go on
    state->Complete();
  }
  void await_resume() const noexcept {}
};

template <class T>
struct TaskPromiseBase {
  std::shared_ptr<TaskState<T>> state = std::make_shared<TaskState<T>>();
  ~TaskPromiseBase() {
    if (state && !state->IsDone()) state->Abandon();
  }
  Task<T> get_return_object() { return Task<T>(state); }
  std::suspend_never initial_suspend() const { return {}; }
  TaskFinal final_suspend() const noexcept { return {}; }
  void unhandled_exception() { state->Fail(std::current_exception()); }
};
template <class T>
struct TaskPromise : TaskPromiseBase<T> {
  template <class U>
  void return_value(U&& value) {
    this->state->value.emplace(std::forward<U>(value));
    this->state->status = TaskStatus::Succeeded;
  }
};
template <>
struct TaskPromise<void> : TaskPromiseBase<void> {
  void return_void() { state->status = TaskStatus::Succeeded; }
};

}  // namespace detail

}  // namespace engine
