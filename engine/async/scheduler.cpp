/*
 * Resumes coroutines and runs callbacks on the main thread, and keeps a small pool of worker
 * threads. Waits for a moment lie in moments, timed ones in one heap per TimeKind; Run takes out
 * what is due. Jobs go from OnWorker through two queues to the workers, and results come back
 * through Post into posts, which RunPosted empties. While workers run, the mutex guards the
 * queues, the posts, the counts and stopping; moments, timers and due are used without it and
 * belong to the main thread.
 */
#include "engine/async/scheduler.h"

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "engine/async/background.h"
#include "engine/base/clock.h"
#include "engine/base/errors.h"

namespace engine {
namespace {

Scheduler* current = nullptr;

struct Timer {
  double due;
  uint64_t order;
  std::coroutine_handle<> waiting;
  std::function<void()> work;
};
// The standard heap keeps its greatest element in front, so the comparison is turned round to
// bring the earliest timer there. Equal times go by order, first begun first.
bool Later(const Timer& a, const Timer& b) { return a.due != b.due ? a.due > b.due : a.order > b.order; }

}  // namespace

struct Scheduler::Inside {
  explicit Inside(Clock& clock) : clock(clock) {}
  Clock& clock;
  std::vector<std::coroutine_handle<>> moments[3];
  std::vector<Timer> timers[3];  // heaps, the next one first
  uint64_t order = 0;

  std::mutex mutex;
  std::condition_variable posted, worked;
  // A post with the number of the worker's job that it comes from; 0 for any other thread.
  std::vector<std::pair<uint64_t, std::function<void()>>> posts;
  std::deque<std::pair<uint64_t, std::function<void()>>> work, background;
  std::deque<std::function<void()>> due;  // posts whose turn it is; for the main thread alone
  uint64_t jobs = 0;
  int working = 0, workingInBackground = 0;  // jobs under way
  // Two to four workers: 8 hardware threads are cut to 5 and give 4, while an unknown count,
  // reported as 0, is raised to 3 and gives 2. With at least two, background work can leave one
  // free and still run.
  const int mostWorkers = int(std::clamp(std::thread::hardware_concurrency(), 3u, 5u)) - 1;
  static inline thread_local uint64_t job = 0;
  std::vector<std::thread> workers;
  bool stopping = false;

  double Now(TimeKind kind) const {
    return kind == TimeKind::Scaled     ? clock.TimeExact()
           : kind == TimeKind::Unscaled ? clock.UnscaledTime()
                                        : clock.RealTime();
  }
  void Add(double seconds, TimeKind kind, std::coroutine_handle<> waiting, std::function<void()> callback) {
    auto& heap = timers[int(kind)];
    heap.push_back({Now(kind) + seconds, ++order, waiting, std::move(callback)});
    std::push_heap(heap.begin(), heap.end(), Later);
  }
  void Work() {
    std::unique_lock lock(mutex);
    while (true) {
      auto hasRoom = [&] { return !background.empty() && workingInBackground < mostWorkers - 1; };
      worked.wait(lock, [&] { return stopping || !work.empty() || hasRoom(); });
      if (stopping) return;
      // With stopping false, an empty work queue means that hasRoom ended the wait, so background
      // has a job to take.
      bool isBackground = work.empty();
      auto& queue = isBackground ? background : work;
      auto next = std::move(queue.front());
      queue.pop_front();
      ++working, workingInBackground += isBackground;
      lock.unlock();
      job = next.first;
      Guard("a worker thread", next.second);
      // Frees what the job captured outside the lock, and before working drops, so that whoever
      // waits for idle workers finds the captures gone.
      next.second = nullptr;
      lock.lock();
      --working, workingInBackground -= isBackground;
      posted.notify_all();
    }
  }
};

Scheduler::Scheduler(Clock& clock) : _in(std::make_unique<Inside>(clock)) { current = this; }

Scheduler::~Scheduler() {
  Shutdown();
  if (current == this) current = nullptr;
}

void Scheduler::Shutdown() {
  decltype(_in->work) work, background;  // dropped outside the lock: tasks may end with it
  {
    std::lock_guard lock(_in->mutex);
    _in->stopping = true;
    work.swap(_in->work);
    background.swap(_in->background);
  }
  _in->worked.notify_all();
  // Jobs under way run to their end; those still queued were swapped out above and do not start.
  for (auto& worker : _in->workers) worker.join();
  _in->workers.clear();
  work.clear();
  background.clear();
  // What coroutines end here may start or drop others: take everything out first.
  while (true) {
    std::vector<std::coroutine_handle<>> handles;
    std::vector<Timer> timers;
    for (auto& moment : _in->moments)
      handles.insert(handles.end(), moment.begin(), moment.end()), moment.clear();
    for (auto& heap : _in->timers) {
      std::move(heap.begin(), heap.end(), std::back_inserter(timers));
      heap.clear();
    }
    auto posts = std::exchange(_in->posts, {});
    if (handles.empty() && timers.empty() && posts.empty()) break;
    // Destroying a coroutine runs the destructors of its locals, which may add new waits. The next
    // round picks those up, and the loop ends when a round finds nothing.
    for (auto handle : handles) handle.destroy();
    for (auto& timer : timers) {
      if (timer.waiting) timer.waiting.destroy();
    }
  }
}

Scheduler& Scheduler::Current() {
  if (!current) throw InvalidOperation("No engine is running.");
  return *current;
}

void Scheduler::At(Moment moment, std::coroutine_handle<> waiting) {
  _in->moments[int(moment)].push_back(waiting);
}

void Scheduler::After(double seconds, TimeKind kind, std::coroutine_handle<> waiting) {
  _in->Add(seconds, kind, waiting, nullptr);
}
void Scheduler::After(double seconds, TimeKind kind, std::function<void()> work) {
  _in->Add(seconds, kind, nullptr, std::move(work));
}

void Scheduler::Post(std::function<void()> work) {
  {
    std::lock_guard lock(_in->mutex);
    // The job number lets RunPosted restore the order in which the jobs were handed in.
    _in->posts.emplace_back(Inside::job, std::move(work));
  }
  _in->posted.notify_all();
}

void Scheduler::OnWorker(std::function<void()> work) {
  {
    std::lock_guard lock(_in->mutex);
    if (_in->stopping) return;
    (detail::BackgroundScope::isOpen ? _in->background : _in->work)
        .emplace_back(++_in->jobs, std::move(work));
    // Threads are made as jobs arrive, one per job until the limit is reached.
    if (int(_in->workers.size()) < _in->mostWorkers)
      _in->workers.emplace_back([in = _in.get()] { in->Work(); });
  }
  _in->worked.notify_one();
}

void Scheduler::RunPosted() {
  decltype(_in->posts) posts;
  {
    std::unique_lock lock(_in->mutex);
    // On a simulated clock each job takes one frame, however long it really works, and they end in the order in which
    // they began: the same run twice is the same run.
    if (_in->clock.IsSimulated())
      _in->posted.wait(lock,
                       [&] { return _in->work.empty() && _in->background.empty() && _in->working == 0; });
    posts.swap(_in->posts);
  }
  if (_in->clock.IsSimulated()) {
    // Posts that arrive from job 2, job 1 and a thread without a job run in the order 0, 1, 2. The
    // stable sort keeps several posts of one job in their own order.
    std::stable_sort(posts.begin(), posts.end(), [](auto& a, auto& b) { return a.first < b.first; });
  }
  for (auto& post : posts) _in->due.push_back(std::move(post.second));
  // One by one: who waits for a task in here runs the others from within.
  while (!_in->due.empty()) {
    auto next = std::move(_in->due.front());
    _in->due.pop_front();
    Guard("posted work", next);
  }
}

void Scheduler::WaitForPost() {
  std::unique_lock lock(_in->mutex);
  _in->posted.wait(lock, [&] { return !_in->posts.empty(); });
}

void Scheduler::Run(Moment moment) {
  // The list is emptied before the loop, so a coroutine that waits for the same moment again goes
  // into the new one and runs next time.
  for (auto handle : std::exchange(_in->moments[int(moment)], {})) handle.resume();
  if (moment != Moment::Update) return;
  uint64_t newest = _in->order;  // a wait begun in here takes at least one frame
  for (TimeKind kind : {TimeKind::Scaled, TimeKind::Unscaled, TimeKind::Real}) {
    auto& heap = _in->timers[int(kind)];
    double now = _in->Now(kind);
    // Taken out of the heap first, because the calls below may add timers to it.
    std::vector<Timer> due;
    while (!heap.empty() && heap.front().due <= now && heap.front().order <= newest) {
      std::pop_heap(heap.begin(), heap.end(), Later);
      due.push_back(std::move(heap.back()));
      heap.pop_back();
    }
    for (Timer& timer : due) {
      if (timer.waiting) {
        timer.waiting.resume();
      } else {
        Guard("a timer", timer.work);
      }
    }
  }
}

}  // namespace engine
