#pragma once
// Decisions as a tree that is ticked now and then.
//
//   BehaviorTreeBuilder b;
//   b.Selector("day");
//   b.Sequence("eat").Condition("hungry", [&] { return hunger > 1; }).Add(std::make_unique<Eat>()).End();
//   b.Add(std::make_unique<Doze>()).End();
//   BehaviorTree tree = b.Build();
//   tree.Tick();
//
// While a task answers Continue, each tick goes straight back to it: the conditions before it are not asked again.

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {

enum class TaskStatus { Success, Failure, Continue };

class BehaviorTask {
 public:
  explicit BehaviorTask(std::string name) : _name(std::move(name)) {}
  virtual ~BehaviorTask() = default;

  const std::string& Name() const { return _name; }
  TaskStatus Tick();
  void End();  // of its run, if it is in one
  // The leaf at or below it that has answered Continue; null between two runs.
  virtual const BehaviorTask* RunningLeaf() const { return _isRunning ? this : nullptr; }

 protected:
  virtual void OnInit() {}   // before its first run
  virtual void OnStart() {}  // before each run
  virtual TaskStatus OnUpdate() = 0;
  virtual void OnExit() {}  // after each run, also one that was cut short

 private:
  std::string _name;
  bool _isInitialized = false, _isRunning = false;
};

class BehaviorCondition : public BehaviorTask {
 public:
  using BehaviorTask::BehaviorTask;

 protected:
  virtual bool Holds() = 0;

 private:
  TaskStatus OnUpdate() final { return Holds() ? TaskStatus::Success : TaskStatus::Failure; }
};

class BehaviorTree {
 public:
  explicit BehaviorTree(std::unique_ptr<BehaviorTask> root) : _root(std::move(root)) {}
  TaskStatus Tick() { return _root->Tick(); }
  void Reset() { _root->End(); }  // the next tick starts at the top
  const BehaviorTask& Root() const { return *_root; }

 private:
  std::unique_ptr<BehaviorTask> _root;
};

class BehaviorTreeBuilder {
 public:
  // What follows is theirs until End. A sequence fails with its first child that fails, a selector succeeds with its
  // first that succeeds.
  BehaviorTreeBuilder& Sequence(std::string name) { return Open(std::move(name), TaskStatus::Success); }
  BehaviorTreeBuilder& Selector(std::string name) { return Open(std::move(name), TaskStatus::Failure); }
  BehaviorTreeBuilder& End();

  BehaviorTreeBuilder& Condition(std::string name, std::function<bool()> holds);
  BehaviorTreeBuilder& Add(std::unique_ptr<BehaviorTask> task);

  BehaviorTree Build();  // throws unless there is one root, and all that was opened is ended

 private:
  class Composite;
  BehaviorTreeBuilder& Open(std::string name, TaskStatus goesOnAfter);

  std::unique_ptr<BehaviorTask> _root;
  std::vector<Composite*> _open;
};

}  // namespace engine
