#pragma once
// Several animations as one. A child's completion counts for its group whoever ran it.

#include <functional>
#include <vector>

#include "game/ui/animation/abstract_runnable.h"

namespace ui {

using Runnables = std::vector<engine::Ref<AbstractRunnable>>;

// An empty one completes at once. Stopping leaves InProgress as it was.
class AniGroup : public AbstractRunnable {
 public:
  explicit AniGroup(Runnables animations) : _animations(std::move(animations)) {}
  const Runnables& Animations() const { return _animations; }
  void SetStartState() final;
  void SetFinishState() final;
  void Run() final;
  void Stop() final;

 protected:
  virtual void RunChildren() = 0;
  virtual void OnChildComplete() = 0;
  const Runnables _animations;
  int _count = 0;  // 0 until it is first used

 private:
  void Initialize();
  void OnChildStarted();
  bool _initialized = false, _onStarted = false;
};

class AniParallelGroup : public AniGroup {
 public:
  using AniGroup::AniGroup;
  bool InProgress() const override { return _run > 0; }

 private:
  void RunChildren() override;
  void OnChildComplete() override;
  int _run = 0;
};

class AniSequenceGroup : public AniGroup {
 public:
  using AniGroup::AniGroup;
  // False already while the last child runs.
  bool InProgress() const override { return _index < _count; }

 private:
  void RunChildren() override;
  void OnChildComplete() override;
  int _index = 0;
};

// Holds something back until the animations that were run through it have completed.
class AniWaitGroup : public engine::Tracked {
 public:
  explicit AniWaitGroup(Runnables animations) : _animations(std::move(animations)) {}
  void AddListeners();
  void RemoveListeners();

  void Run(AbstractRunnable& runnable);
  // One of each kind can wait; another is dropped.
  void RunAfterAll(AbstractRunnable& runnable);
  void RunAfterAll(std::function<void()> callback);

 private:
  void OnComplete();
  Runnables _animations;
  int _count = 0;
  engine::Ref<AbstractRunnable> _bufferedAnimation;
  std::function<void()> _onComplete;
};

}  // namespace ui
