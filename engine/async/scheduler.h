#pragma once
// Where suspended coroutines wait for a moment of the frame, and how other threads reach the main one.

#include <coroutine>
#include <functional>
#include <memory>

namespace engine {

class Clock;

enum class TimeKind { Scaled, Unscaled, Real };

class Scheduler {
 public:
  explicit Scheduler(Clock& clock);
  ~Scheduler();
  // Ends the coroutines that still wait (they are not resumed) and joins the workers. Nothing runs afterwards.
  void Shutdown();

  // The scheduler of the running engine.
  static Scheduler& Current();

  enum class Moment { Update, AfterStep, EndOfFrame };
  void At(Moment moment, std::coroutine_handle<> waiting);  // the next such moment, never the one under way
  void After(double seconds, TimeKind kind, std::coroutine_handle<> waiting);
  void After(double seconds, TimeKind kind, std::function<void()> work);

  // Any thread: runs the work on the main thread, at the latest at the start of the next frame.
  void Post(std::function<void()> work);
  // Any thread: runs the work on one of a few worker threads. Jobs come to an end: what runs for ever has a thread of
  // its own.
  void OnWorker(std::function<void()> work);

  // For the frame loop.
  void RunPosted();
  void Run(Moment moment);
  // Blocks until something is posted (for a wait on a worker's result).
  void WaitForPost();

 private:
  struct Inside;
  std::unique_ptr<Inside> _in;
};

}  // namespace engine
