/*
 * Holds the untyped part of a task's state, the helpers built on tasks, and cancellation. A state
 * goes from Pending to a result or an error; Complete then resumes the waiting coroutines and
 * calls the callbacks, while Abandon destroys the waiters of a task that will not end. Cancelling
 * runs the callbacks registered on a shared state, which is how a Delay ends early and how one
 * source passes its cancellation on to those linked to it.
 */
#include "engine/async/task.h"

#include "engine/base/errors.h"

namespace engine {
namespace detail {

TaskStateBase::~TaskStateBase() {
  if (status == TaskStatus::Failed && !observed) LogError("a task that nobody awaited", error);
  if (status == TaskStatus::Pending) Abandon();
}

void TaskStateBase::Fail(std::exception_ptr why) {
  status = IsCancellation(why) ? TaskStatus::Cancelled : TaskStatus::Failed;
  error = std::move(why);
}

void TaskStateBase::Complete() {
  // Both lists are taken out first: a resumed coroutine may drop this state, and nothing after
  // these two lines touches a member.
  auto waiting = std::exchange(awaiting, {});
  auto called = std::exchange(callbacks, {});
  for (auto handle : waiting) handle.resume();
  for (auto& callback : called) Guard("a task's callback", callback);
}

void TaskStateBase::Abandon() {
  callbacks.clear();
  for (auto handle : std::exchange(awaiting, {})) handle.destroy();
}

void TaskStateBase::Rethrow() {
  observed = true;
  if (!IsDone()) throw InvalidOperation("The task is not done yet.");
  if (error) std::rethrow_exception(error);
}

void TaskStateBase::Wait() {
  while (!IsDone()) {
    // Runs posted work but no timers or frame moments, so the task waited for must be one that
    // ends through a post.
    Scheduler::Current().RunPosted();
    if (!IsDone()) Scheduler::Current().WaitForPost();
  }
}

}  // namespace detail

std::exception_ptr MakeCancelled() { return std::make_exception_ptr(Cancelled()); }

Task<> Delay(double seconds, TimeKind kind) { return Delay(seconds, kind, {}); }

Task<> Delay(double seconds, TimeKind kind, CancellationToken token) {
  TaskSource<> source;
  if (token.IsCancelled()) {
    source.TryCancel();
    return source.Task();
  }
  int number = token.Register([source]() mutable { source.TryCancel(); });
  // Either this or the token's callback settles the task, whichever comes first; after a
  // cancellation the timer stays in its heap until its time. Unregistering keeps a long-lived
  // token from gathering callbacks of delays that are over.
  Scheduler::Current().After(seconds, kind, [source, token, number]() mutable {
    token.Unregister(number);
    source.TryFinish();
  });
  return source.Task();
}

Task<> WaitUntil(std::function<bool()> condition) { return WaitUntil(std::move(condition), {}); }

Task<> WaitUntil(std::function<bool()> condition, CancellationToken token) {
  while (!condition()) {
    co_await NextFrame();
    token.ThrowIfCancelled();
  }
}

Task<> WhenAll(std::vector<Task<>> tasks) {
  std::exception_ptr first;
  for (size_t i = 0; i < tasks.size(); ++i) {
    try {
      co_await tasks[i];
    } catch (...) {
      // The first in the list, not in time. The loop goes on, so the tasks behind a failed one are
      // awaited too.
      if (!first) first = std::current_exception();
    }
  }
  if (first) std::rethrow_exception(first);
}

Task<int> WhenAny(std::vector<Task<>> tasks) {
  TaskSource<int> source;
  for (size_t i = 0; i < tasks.size(); ++i) {
    tasks[i].Then([source, i]() mutable { source.TryFinish(int(i)); });
  }
  return source.Task();
}

void CancellationToken::ThrowIfCancelled() const {
  if (IsCancelled()) throw Cancelled();
}

int CancellationToken::Register(std::function<void()> callback) const {
  if (!_state) return 0;
  // A token that is already cancelled calls back before Register returns; the 0 tells Unregister
  // that there is nothing to take out.
  if (_state->cancelled) {
    callback();
    return 0;
  }
  _state->callbacks.emplace_back(++_state->last, std::move(callback));
  return _state->last;
}

void CancellationToken::Unregister(int number) const {
  if (_state && number)
    std::erase_if(_state->callbacks, [number](auto& entry) { return entry.first == number; });
}

void CancellationToken::State::Cancel() {
  // Set before the loop, so that a Register made by a callback calls back at once and does not
  // lengthen the list.
  cancelled = true;
  // One by one: a callback may take out others, whose owners are gone then.
  while (!callbacks.empty()) {
    auto callback = std::move(callbacks.front().second);
    callbacks.erase(callbacks.begin());
    Guard("a cancellation", callback);
  }
}

CancellationSource::CancellationSource() { _token._state = std::make_shared<CancellationToken::State>(); }

CancellationSource::CancellationSource(const std::vector<CancellationToken>& linked) : CancellationSource() {
  for (const CancellationToken& other : linked) {
    // The callback holds the state, not this source, which may go first.
    CancellationToken mine = _token;
    int number = other.Register([mine] { mine._state->Cancel(); });
    _links.emplace_back(other, number);
  }
}

CancellationSource::~CancellationSource() {
  for (auto& [token, number] : _links) token.Unregister(number);
}

void CancellationSource::Cancel() {
  auto state = _token._state;  // a callback may renew or end this source
  state->Cancel();
}

void CancellationSource::Renew() {
  Cancel();
  _token._state = std::make_shared<CancellationToken::State>();
}

}  // namespace engine
