/*
 * Steps coroutines that wait for moments of the frame. Each started routine keeps a stack, since a
 * routine that yields another waits beneath it until the inner one ends. Start advances it at
 * once; after that, Run checks at each moment which waits are over and advances those routines.
 * Stopping just sets a flag, and Sweep does the deleting once _depth is back at 0, so no coroutine
 * is destroyed while it runs.
 */
#include "engine/async/routine.h"

#include "engine/base/clock.h"
#include "engine/base/errors.h"

namespace engine {

struct Routines::Running {
  int number = 0;
  Life host;
  std::vector<Routine> stack;  // the innermost runs
  double until = 0;
  int frame = 0;  // when the wait began
  bool advancing = false, ended = false;

  Routine::promise_type& Top() { return stack.back()._handle.promise(); }
  const Routine::promise_type& Top() const { return stack.back()._handle.promise(); }
  bool HostIsGone() const { return !host.IsEmpty() && !host.IsAlive(); }
};

Routines::Routines(Clock& clock) : _clock(clock) {}
Routines::~Routines() = default;

RoutineHandle Routines::Start(Routine routine, const Tracked* host) {
  if (!routine) return {};
  auto running = std::make_unique<Running>();
  running->number = ++_last;
  if (host) running->host = host->Life();
  running->stack.push_back(std::move(routine));
  // The vector may grow while the routine starts others, but the object itself stays where it is
  // on the heap. The handle is copied out as well, because Sweep may delete a routine that has
  // already ended.
  Running& started = *running;
  RoutineHandle handle{started.number};
  _running.push_back(std::move(running));
  ++_depth;
  Advance(started);
  --_depth;
  Sweep();
  return handle;
}

void Routines::Stop(RoutineHandle handle) {
  if (!handle) return;
  for (auto& running : _running) {
    if (running->number == handle.number) running->ended = true;
  }
  Sweep();
}

void Routines::StopAll(const Tracked& host) {
  for (auto& running : _running) {
    if (running->host == host.Life()) running->ended = true;
  }
  Sweep();
}

void Routines::StopAll() {
  for (auto& running : _running) running->ended = true;
  Sweep();
}

bool Routines::IsRunning(RoutineHandle handle) const {
  for (auto& running : _running) {
    if (running->number == handle.number) return !running->ended && !running->HostIsGone();
  }
  return false;
}

bool Routines::IsDue(const Running& running, Moment moment) const {
  const Wait& wait = running.Top().wait;
  // Keeps a wait from ending in the frame in which it began: even a wait of 0 seconds takes one
  // frame. Step and EndOfFrame do without it.
  bool isLater = running.frame != _clock.FrameCount();
  switch (wait._kind) {
    case Wait::Kind::Step:
      return moment == Moment::Step;
    case Wait::Kind::EndOfFrame:
      return moment == Moment::EndOfFrame;
    case Wait::Kind::Frame:
    // Reached for an empty inner routine, which Advance does not push.
    case Wait::Kind::Routine:
      return moment == Moment::Update && isLater;
    case Wait::Kind::Scaled:
      return moment == Moment::Update && isLater && _clock.TimeExact() >= running.until;
    case Wait::Kind::Unscaled:
      return moment == Moment::Update && isLater && _clock.UnscaledTime() >= running.until;
    case Wait::Kind::Until:
      return moment == Moment::Update && isLater && wait._condition();
  }
  return false;
}

void Routines::Run(Moment moment) {
  ++_depth;
  size_t count = _running.size();  // one started in here has had its turn
  for (size_t i = 0; i < count; ++i) {
    Running& running = *_running[i];
    // A nested Run has to pass over the routine that is under way: resuming a coroutine that is
    // not suspended is undefined.
    if (running.ended || running.advancing) continue;
    if (running.HostIsGone()) {
      running.ended = true;
      continue;
    }
    bool due = false;
    if (!Guard("a routine's condition", [&] { due = IsDue(running, moment); })) running.ended = true;
    if (due) Advance(running);
  }
  --_depth;
  Sweep();
}

// Runs up to the next wait that takes time.
void Routines::Advance(Running& running) {
  running.advancing = true;
  while (!running.ended) {
    Routine::Handle top = running.stack.back()._handle;
    top.resume();
    if (running.ended || running.HostIsGone()) break;
    // Looked at before done(), which is also true after an error. The error goes to the routine
    // beneath, whose co_yield rethrows it when the loop resumes it, with no frame in between.
    if (std::exception_ptr error = top.promise().error) {
      running.stack.pop_back();
      if (running.stack.empty()) {
        LogError("a routine", error);
        running.ended = true;
      } else {
        running.Top().innerError = error;
      }
    } else if (top.done()) {
      running.stack.pop_back();
      if (running.stack.empty()) running.ended = true;
    } else {
      Wait& wait = top.promise().wait;
      if (wait._kind == Wait::Kind::Routine && wait._routine) {
        running.stack.push_back(std::move(wait._routine));
        continue;
      }
      running.frame = _clock.FrameCount();
      running.until =
          wait._seconds + (wait._kind == Wait::Kind::Unscaled ? _clock.UnscaledTime() : _clock.TimeExact());
      break;
    }
  }
  running.advancing = false;
}

// Drops what has ended, but never under the feet of a routine that runs.
void Routines::Sweep() {
  if (_depth > 0) return;
  std::vector<std::unique_ptr<Running>> ended;  // their locals may start or stop others
  for (auto& running : _running) {
    if (running->ended || running->HostIsGone()) ended.push_back(std::move(running));
  }
  // Comes before the ended ones are destroyed, so that calls from their destructors find a list
  // without null pointers.
  std::erase(_running, nullptr);
}

}  // namespace engine
