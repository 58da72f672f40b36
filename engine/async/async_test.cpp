/*
 * Runs tasks, timers, cancellation, worker jobs and routines against a test engine whose time the
 * tests move by hand. A test starts coroutines, which run at once up to their first wait, then
 * steps frames of 0.1 s and checks what has ended by then. The small coroutines between the tests
 * write into the test's own vectors, strings and counters through pointers, which makes the order
 * of events and the end of a coroutine visible.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "engine/async/background.h"
#include "engine/async/routine.h"
#include "engine/async/task.h"
#include "engine/base/clock.h"
#include "engine/base/errors.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "engine/testing/expect_log.h"
#include "engine/testing/test_engine.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class AsyncTest : public testing::Test {
 protected:
  void Frames(int count) { _engine.Frames(count, 0.1); }
  test::TestEngine _engine;
};

Task<int> Later(int value, float seconds) {
  co_await Delay(seconds);
  if (value < 0) throw ArgumentError("negative");
  co_return value;
}
Task<> Sum(std::vector<Task<int>> parts, int* sum) {
  for (auto& part : parts) *sum += co_await part;
}

TEST_F(AsyncTest, AwaitsPassResultsAndErrorsOn) {
  int sum = 0;
  Task<int> one = Later(1, 0.25f);
  // The task one is awaited twice, the second time when it is long done, and gives its value both
  // times: 1 + 2 + 1 = 4. After four frames the part of 0.5 s still holds good back.
  Task<> good = Sum({one, Later(2, 0.5f), one}, &sum);
  Task<> bad = Sum({Later(-1, 0.3f)}, &sum);
  Frames(4);
  EXPECT_TRUE(one.IsSucceeded());
  EXPECT_FALSE(good.IsDone());
  EXPECT_TRUE(bad.IsFailed());
  EXPECT_THROW(bad.Result(), ArgumentError);
  Frames(2);
  EXPECT_TRUE(good.IsSucceeded());
  EXPECT_EQ(sum, 4);
}

TEST_F(AsyncTest, OnlyAFailureThatNobodySawReachesTheLog) {
  test::ExpectLog("ArgumentError: negative");
  Later(-1, 0.1f).Forget();
  // Cancelled before the delay starts, so that task ends as cancelled and not as failed, and
  // dropping it logs nothing.
  CancellationSource source;
  source.Cancel();
  Delay(1, TimeKind::Scaled, source.Token()).Forget();
  Task<int> seen = Later(-2, 0.1f);
  Frames(3);
  EXPECT_EQ(TypeNameOf(seen.Error()), "ArgumentError");
}

TEST_F(AsyncTest, GroupsWaitForAllOrForTheFirst) {
  int sum = 0;
  Task<> fails = Sum({Later(-1, 0.2f)}, &sum), lasts = Sum({Later(5, 0.6f)}, &sum);
  // The task fails ends after 0.2 s, lasts after 0.6 s. WhenAny gives the index in the list, here
  // 1, and takes a failure for an end. WhenAll holds the error back until lasts is done too.
  Task<> all = WhenAll({lasts, fails});
  Task<int> any = WhenAny({lasts, fails});
  Frames(4);
  EXPECT_EQ(any.Result(), 1);
  EXPECT_FALSE(all.IsDone());
  Frames(4);
  EXPECT_TRUE(all.IsFailed());
  EXPECT_THROW(all.Result(), ArgumentError);
  EXPECT_EQ(sum, 5);
}

Task<> Note(std::vector<int>* order, int number, double seconds, TimeKind kind) {
  co_await Delay(seconds, kind);
  order->push_back(number);
}

TEST_F(AsyncTest, TimersEndInTheOrderOfTheirTimes) {
  std::vector<int> order;
  // All four scaled times are passed in the fourth frame, at 0.4 s, so their order comes from the
  // timers and not from the frames. The two of 0.33 s end in the order in which they began, 3
  // before 4.
  Task<> tasks[] = {Note(&order, 3, 0.33, TimeKind::Scaled), Note(&order, 1, 0.31, TimeKind::Scaled),
                    Note(&order, 2, 0.32, TimeKind::Scaled), Note(&order, 4, 0.33, TimeKind::Scaled),
                    Note(&order, 9, 0.5, TimeKind::Unscaled)};
  Frames(4);
  EXPECT_THAT(order, ElementsAre(1, 2, 3, 4));
  TheClock().SetTimeScale(0);
  Note(&order, 10, 0.01, TimeKind::Scaled).Forget();
  Frames(5);
  EXPECT_THAT(order, ElementsAre(1, 2, 3, 4, 9));  // game time stands still
}

Task<> UntilCancelled(CancellationToken token, std::string* end) {
  try {
    co_await Delay(100, TimeKind::Scaled, token);
  } catch (const Cancelled&) {
    *end += "cancelled ";
    // Thrown on so that the task ends as cancelled; swallowed here, it would count as succeeded.
    throw;
  }
}

TEST_F(AsyncTest, CancellationEndsWaitsAtOnceAndPassesThroughLinks) {
  std::string end;
  CancellationSource screen, app;
  CancellationSource both({screen.Token(), app.Token()});
  Task<> first = UntilCancelled(both.Token(), &end), second = UntilCancelled(screen.Token(), &end);
  app.Cancel();
  EXPECT_EQ(end, "cancelled ");
  EXPECT_TRUE(first.IsCancelled());
  EXPECT_FALSE(second.IsDone());
  screen.Renew();
  EXPECT_TRUE(second.IsCancelled());
  EXPECT_FALSE(screen.IsCancelled());
}

struct Leaves {  // tells when the coroutine that holds it is gone
  int* left;
  explicit Leaves(int* left) : left(left) {}
  Leaves(const Leaves&) = delete;
  ~Leaves() { ++*left; }
};
Task<> AwaitForEver(Task<int> never, int* left) {
  Leaves leaves(left);
  co_await never;
  *left += 100;
}

TEST_F(AsyncTest, WhoAwaitsWhatWillNeverComeIsEnded) {
  int left = 0;
  // An optional lets the test end the source while two coroutines still wait for it. A count of 2
  // shows that both were destroyed; a resumed one would have added 100.
  std::optional<TaskSource<int>> source(std::in_place);
  Task<> outer = AwaitForEver(source->Task(), &left);
  AwaitForEver(source->Task(), &left).Forget();
  source.reset();
  EXPECT_EQ(left, 2);
  EXPECT_FALSE(outer.IsDone());
}

Task<> SleepLong(int* left) {
  Leaves leaves(left);
  co_await Delay(1000);
}
Task<> WaitFrames(int* left) {
  Leaves leaves(left);
  while (true) co_await NextFrame();
}
Task<> AwaitTask(Task<> other, int* left) {
  Leaves leaves(left);
  co_await other;
}

TEST(AsyncEndTest, TheEndOfTheRunEndsAllThatStillWaits) {
  // Outlives the engine, because the coroutines' locals still write to it while the engine goes
  // down. The 4 are SleepLong, the AwaitTask around it, WaitFrames and the second AwaitTask.
  int left = 0;
  std::atomic<bool> worked = false;
  {
    test::TestEngine engine;
    AwaitTask(SleepLong(&left), &left).Forget();
    WaitFrames(&left).Forget();
    OnWorker([&] { worked = true; }).Wait();
    AwaitTask(OnWorker([] {}), &left).Forget();
    engine.Frames(2);
  }
  EXPECT_TRUE(worked);
  EXPECT_EQ(left, 4);
}

TEST_F(AsyncTest, WorkersComeBackToTheMainThread) {
  Task<int> task = OnWorker([] { return 42; });
  EXPECT_EQ(task.Wait(), 42);
  Task<> fails = OnWorker([] { throw IoError("no disk"); });
  EXPECT_THROW(fails.Wait(), IoError);
}

TEST_F(AsyncTest, BackgroundWorkLeavesAWorkerFree) {
  std::atomic<bool> mayEnd = false;
  std::vector<Task<>> background;
  // Sixteen jobs are more than the four workers there can be at most, and each spins until mayEnd
  // is set. If they took the last worker, the OnWorker job below could not begin and its Wait
  // would block for good.
  for (int i = 0; i < 16; ++i) {
    background.push_back(InBackground([&] {
      while (!mayEnd) std::this_thread::yield();
    }));
  }
  OnWorker([&] { mayEnd = true; }).Wait();
  for (Task<>& task : background) task.Wait();
}

Task<> AddBoth(Task<int> first, Task<int> second, int* sum) {
  *sum = co_await first;
  *sum += second.Wait();
}

TEST_F(AsyncTest, AWaitFindsWhatCameBackInTheSameFrame) {
  int sum = 0;
  // Both results come back in one frame. The first resumes AddBoth from within the posted work,
  // and the Wait in there must find the second one in the shared queue, or it would block for a
  // post already taken.
  AddBoth(OnWorker([] { return 1; }), OnWorker([] { return 2; }), &sum).Forget();
  Frames(1);
  EXPECT_EQ(sum, 3);
}

// --- routines ----------------------------------------------------------------------------------------------

Routine Inner(std::vector<int>* steps) {
  steps->push_back(1);
  co_yield Wait::Seconds(0.25f);
  steps->push_back(2);
}
Routine Outer(std::vector<int>* steps) {
  steps->push_back(0);
  co_yield Inner(steps);
  steps->push_back(3);
  co_yield Wait::Frame();
  steps->push_back(4);
}

TEST_F(AsyncTest, ARoutineRunsItsInnerOneFirst) {
  std::vector<int> steps;
  // Start runs Outer and Inner up to the wait of 0.25 s, hence 0 and 1. The third frame, at 0.3 s,
  // resumes Inner, and Outer goes on to 3 in that same frame.
  RoutineHandle handle = TheRoutines().Start(Outer(&steps), nullptr);
  EXPECT_THAT(steps, ElementsAre(0, 1));
  Frames(2);
  EXPECT_EQ(steps.size(), 2u);
  Frames(1);
  EXPECT_THAT(steps, ElementsAre(0, 1, 2, 3));
  TheRoutines().Stop(handle);
  Frames(3);
  EXPECT_EQ(steps.size(), 4u);
}

Routine Count(std::vector<int>* steps, int* left, int failsAt = 100) {
  Leaves leaves(left);
  for (int i = 0;; ++i) {
    if (i == failsAt) throw InvalidOperation("enough");
    steps->push_back(i);
    co_yield Wait::Frame();
  }
}

TEST_F(AsyncTest, ARoutineEndsWithItsHost) {
  class Host : public Component {};
  std::vector<int> steps;
  int left = 0;
  Node& node = Node::Create("Host");
  Host& host = node.AddComponent<Host>();
  auto restart = [&] {
    steps.clear();
    left = 0;
    return host.StartCoroutine(Count(&steps, &left));
  };
  RoutineHandle handle = restart();
  host.SetEnabled(false);  // only the object counts
  Frames(2);
  EXPECT_THAT(steps, ElementsAre(0, 1, 2));
  host.SetEnabled(true);
  node.SetActive(false);
  EXPECT_EQ(left, 1);
  EXPECT_FALSE(TheRoutines().IsRunning(handle));
  node.SetActive(true);
  restart();
  node.Destroy();
  EXPECT_EQ(left, 1);
  Frames(2);
  EXPECT_THAT(steps, ElementsAre(0));
}

Routine StopsItself(RoutineHandle* self, std::vector<int>* steps) {
  // The handle is filled when Start returns, so it can be read only after a first wait.
  co_yield Wait::Frame();
  steps->push_back(1);
  TheRoutines().Stop(*self);
  steps->push_back(2);  // up to the next wait
  co_yield Wait::Frame();
  steps->push_back(3);
}

TEST_F(AsyncTest, ARoutineMayStopItselfOrFail) {
  test::ExpectLog("a routine: InvalidOperation: enough");
  std::vector<int> steps, counted;
  int left = 0;
  RoutineHandle self = TheRoutines().Start(StopsItself(&self, &steps), nullptr);
  TheRoutines().Start(Count(&counted, &left, 2), nullptr);
  Frames(4);
  EXPECT_THAT(steps, ElementsAre(1, 2));
  EXPECT_THAT(counted, ElementsAre(0, 1));
  EXPECT_EQ(left, 1);
}

TEST_F(AsyncTest, WhoLeavesDuringACancellationIsNotCalledAnyMore) {
  CancellationSource source;
  CancellationToken token = source.Token();
  int second = 0;
  bool called = false;
  // Captured by reference, as the number is not known until the next line has run.
  token.Register([&] { token.Unregister(second); });
  second = token.Register([&] { called = true; });
  source.Cancel();
  EXPECT_FALSE(called);
}

}  // namespace
}  // namespace engine
