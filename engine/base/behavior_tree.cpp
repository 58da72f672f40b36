/*
 * Runs trees of tasks and builds them. Tick starts a task if needed, updates it, and ends it with
 * any answer but Continue; a composite goes on from the child it stopped at, without asking the
 * earlier ones again. The builder hangs each task into the innermost open composite, and Build
 * hands over the root once everything is ended.
 */
#include "engine/base/behavior_tree.h"

#include <utility>

#include "engine/base/errors.h"

namespace engine {
namespace {

class Predicate : public BehaviorCondition {
 public:
  Predicate(std::string name, std::function<bool()> holds)
      : BehaviorCondition(std::move(name)), _holds(std::move(holds)) {}

 private:
  bool Holds() override { return _holds(); }
  std::function<bool()> _holds;
};

}  // namespace

TaskStatus BehaviorTask::Tick() {
  // exchange sets the flag and returns the old one: OnInit runs once in a task's life, OnStart
  // once for each run.
  if (!std::exchange(_isInitialized, true)) OnInit();
  if (!std::exchange(_isRunning, true)) OnStart();
  const TaskStatus status = OnUpdate();
  if (status != TaskStatus::Continue) End();
  return status;
}

// Does nothing to a task that isn't running, so a parent may call it freely and each OnStart gets
// one OnExit.
void BehaviorTask::End() {
  if (std::exchange(_isRunning, false)) OnExit();
}

// Sequence and selector differ only in the answer after which they ask their next child.
class BehaviorTreeBuilder::Composite : public BehaviorTask {
 public:
  Composite(std::string name, TaskStatus goesOnAfter)
      : BehaviorTask(std::move(name)), _goesOnAfter(goesOnAfter) {}

  std::vector<std::unique_ptr<BehaviorTask>> children;

  const BehaviorTask* RunningLeaf() const override {
    return _current < children.size() ? children[_current]->RunningLeaf() : nullptr;
  }

 private:
  TaskStatus OnUpdate() override {
    for (; _current < children.size(); ++_current) {
      const TaskStatus status = children[_current]->Tick();
      // With Continue, _current stays where it is for the next tick; with any other answer Tick
      // calls OnExit, which sets it back.
      if (status != _goesOnAfter) return status;
    }
    return _goesOnAfter;
  }
  void OnExit() override {
    // Matters when the composite is ended from outside, in the middle of a child. A child that has
    // given its answer has already ended.
    if (_current < children.size()) children[_current]->End();
    _current = 0;
  }

  const TaskStatus _goesOnAfter;
  size_t _current = 0;
};

BehaviorTreeBuilder& BehaviorTreeBuilder::Open(std::string name, TaskStatus goesOnAfter) {
  auto composite = std::make_unique<Composite>(std::move(name), goesOnAfter);
  Composite* opened = composite.get();
  Add(std::move(composite));
  // Only after Add, or the composite would become its own child.
  _open.push_back(opened);
  return *this;
}

BehaviorTreeBuilder& BehaviorTreeBuilder::End() {
  if (_open.empty()) throw InvalidOperation("The tree has nothing open that could be ended.");
  _open.pop_back();
  return *this;
}

BehaviorTreeBuilder& BehaviorTreeBuilder::Condition(std::string name, std::function<bool()> holds) {
  return Add(std::make_unique<Predicate>(std::move(name), std::move(holds)));
}

BehaviorTreeBuilder& BehaviorTreeBuilder::Add(std::unique_ptr<BehaviorTask> task) {
  if (!_open.empty()) {
    _open.back()->children.push_back(std::move(task));
  } else if (!_root) {
    _root = std::move(task);
  } else {
    throw InvalidOperation("\"" + task->Name() + "\" would be a second root of the tree.");
  }
  return *this;
}

BehaviorTree BehaviorTreeBuilder::Build() {
  if (!_root) throw InvalidOperation("The tree is empty.");
  if (!_open.empty()) throw InvalidOperation("\"" + _open.back()->Name() + "\" is not ended.");
  return BehaviorTree(std::move(_root));
}

}  // namespace engine
