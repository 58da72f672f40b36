#include "engine/base/behavior_tree.h"

#include <gtest/gtest.h>

#include <utility>

namespace engine {
namespace {

// Writes its steps down: "a!" init, "a(" start, "a" update, "a)" exit.
class Scripted : public BehaviorTask {
 public:
  Scripted(std::string name, const TaskStatus& answer, std::string& log)
      : BehaviorTask(std::move(name)), _answer(answer), _log(log) {}

 private:
  void OnInit() override { _log += Name() + "! "; }
  void OnStart() override { _log += Name() + "( "; }
  TaskStatus OnUpdate() override { return _log += Name() + " ", _answer; }
  void OnExit() override { _log += Name() + ") "; }
  const TaskStatus& _answer;
  std::string& _log;
};

struct BehaviorTreeTest : testing::Test {
  BehaviorTree Build() {
    BehaviorTreeBuilder builder;
    builder.Selector("root").Sequence("first");
    builder.Condition("guard", [this] { return log += "? ", guard; });
    builder.Add(std::make_unique<Scripted>("a", a, log)).End();
    return builder.Add(std::make_unique<Scripted>("b", b, log)).End().Build();
  }
  std::string Tick(TaskStatus expected) {
    EXPECT_EQ(tree.Tick(), expected);
    return std::exchange(log, {});
  }

  bool guard = true;
  TaskStatus a = TaskStatus::Continue, b = TaskStatus::Success;
  std::string log;
  BehaviorTree tree = Build();
};

TEST_F(BehaviorTreeTest, ARunningTaskIsResumedPastItsGuardAndItsFailureHandsOverAtOnce) {
  EXPECT_EQ(Tick(TaskStatus::Continue), "? a! a( a ");
  guard = false;
  EXPECT_EQ(Tick(TaskStatus::Continue), "a ");
  EXPECT_EQ(tree.Root().RunningLeaf()->Name(), "a");
  a = TaskStatus::Failure;
  EXPECT_EQ(Tick(TaskStatus::Success), "a a) b! b( b b) ");
  EXPECT_FALSE(tree.Root().RunningLeaf());
  b = TaskStatus::Failure;
  EXPECT_EQ(Tick(TaskStatus::Failure), "? b( b b) ");
}

TEST_F(BehaviorTreeTest, AResetEndsTheRunningTaskOnceAndStartsAtTheTop) {
  Tick(TaskStatus::Continue);
  tree.Reset();
  tree.Reset();
  a = TaskStatus::Success;
  EXPECT_EQ(Tick(TaskStatus::Success), "a) ? a( a a) ");
}

}  // namespace
}  // namespace engine
