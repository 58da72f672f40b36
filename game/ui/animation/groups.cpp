#include "game/ui/animation/groups.h"

namespace ui {

void AniGroup::Initialize() {
  if (std::exchange(_initialized, true)) return;
  _count = int(_animations.size());
  for (auto& child : _animations) {
    child->Events().onStarted.Add(this, &AniGroup::OnChildStarted);
    child->Events().onComplete.Add(this, &AniGroup::OnChildComplete);
  }
}

void AniGroup::SetStartState() {
  Initialize();
  for (auto& child : _animations) child->SetStartState();
}

void AniGroup::SetFinishState() {
  Initialize();
  for (auto& child : _animations) child->SetFinishState();
}

void AniGroup::Run() {
  Initialize();
  _onStarted = false;
  if (_count > 0) return RunChildren();
  Events().onStarted();
  Events().onComplete();
}

void AniGroup::Stop() {
  for (int i = 0; i < _count; ++i) {
    if (auto& child = _animations[size_t(i)]) child->Stop();
  }
  Events().onStopped();
}

void AniGroup::OnChildStarted() {
  if (!std::exchange(_onStarted, true)) Events().onStarted();
}

void AniParallelGroup::RunChildren() {
  _run = _count;
  for (auto& child : _animations) child->Run();
}

void AniParallelGroup::OnChildComplete() {
  if (--_run <= 0) Events().onComplete();
}

void AniSequenceGroup::RunChildren() {
  _index = 0;
  OnChildComplete();
}

void AniSequenceGroup::OnChildComplete() {
  if (_index >= _count) return Events().onComplete();
  // Counted before it runs: a child may complete at once.
  _animations[size_t(_index++)]->Run();
}

void AniWaitGroup::AddListeners() {
  for (auto& animation : _animations) animation->Events().onComplete.Add(this, &AniWaitGroup::OnComplete);
}

void AniWaitGroup::RemoveListeners() {
  for (auto& animation : _animations) {
    if (animation) animation->Events().onComplete.Remove(this, &AniWaitGroup::OnComplete);
  }
}

void AniWaitGroup::Run(AbstractRunnable& runnable) {
  ++_count;
  runnable.Run();
}

void AniWaitGroup::RunAfterAll(AbstractRunnable& runnable) {
  if (_bufferedAnimation) return;
  if (_count < 1) return runnable.Run();
  _bufferedAnimation = runnable;
}

void AniWaitGroup::RunAfterAll(std::function<void()> callback) {
  if (_onComplete) return;
  if (_count < 1) return callback();
  _onComplete = std::move(callback);
}

void AniWaitGroup::OnComplete() {
  _count = std::max(0, _count - 1);
  if (_count > 0) return;
  if (auto callback = std::exchange(_onComplete, nullptr)) callback();
  if (auto buffered = std::exchange(_bufferedAnimation, {})) buffered->Run();
}

}  // namespace ui
