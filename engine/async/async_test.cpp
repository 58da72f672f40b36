#include <gtest/gtest.h>

#include "engine/async/routine.h"
#include "engine/async/task.h"
#include "engine/base/clock.h"
#include "engine/base/errors.h"
#include "engine/engine.h"
#include "engine/testing/test_engine.h"

namespace engine {
namespace {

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

TEST_F(AsyncTest, WorkersComeBackToTheMainThread) {
  Task<int> task = OnWorker([] { return 42; });
  EXPECT_EQ(task.Wait(), 42);
}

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
  RoutineHandle handle = TheRoutines().Start(Outer(&steps), nullptr);
  EXPECT_EQ(steps, (std::vector<int>{0, 1}));
  Frames(2);
  EXPECT_EQ(steps.size(), 2u);
  Frames(1);
  EXPECT_EQ(steps, (std::vector<int>{0, 1, 2, 3}));
  TheRoutines().Stop(handle);
  Frames(3);
  EXPECT_EQ(steps.size(), 4u);
}

}  // namespace
}  // namespace engine
