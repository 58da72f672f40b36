#pragma once
// Animations of one tween each, for any node; those of the interface's own things are in ui_animations.h.
//
//   auto& grow = node.AddComponent<AniChangeLocalScale>(AnimationParameters{.duration = 0.25f});
//   grow.element = icon;

#include "engine/anim/tween.h"
#include "game/core/base/easing.h"
#include "game/ui/animation/abstract_runnable.h"

namespace ui {

struct AnimationParameters {
  bool ignoreTimeScale = false;
  bool isRelative = false;        // from the present value, not from the start value
  float duration = 0, delay = 0;  // seconds
  core::EasingName easingName = core::EasingName::EaseInOut;
  engine::Loop loopType = engine::Loop::None;

  engine::Ease Easing() const { return core::EasingMap::GetEasing(easingName); }
  bool ObeyTimeScale() const { return !ignoreTimeScale; }
};

// While its target is missing, running and stopping do nothing, and nobody is told.
class AbstractAnimation : public AbstractRunnable {
 public:
  explicit AbstractAnimation(AnimationParameters parameters = {}) : parameters(parameters) {}
  AnimationParameters parameters;

  void SetStartState() final;
  void SetFinishState() final;
  void Run() final;
  void Stop() final;
  bool InProgress() const final { return _animation.IsRunning(); }  // not in its delay
  void OnDestroyed() override;

 protected:
  enum class End { Start, Finish };
  virtual bool HasTarget() const { return true; }
  virtual void Put(End end) { (void)end; }
  virtual engine::Tween Begin(engine::TweenOptions options) = 0;
  // Moves nothing, but starts and completes at the right times.
  engine::Tween DummyRun(engine::TweenOptions options);

 private:
  engine::Tween _animation;
};

class AniFloatProgress : public AbstractAnimation {
 public:
  using AbstractAnimation::AbstractAnimation;
  float startValue = 0, finishValue = 1;
  engine::Event<float> onValueUpdated;

 private:
  void Put(End end) override { onValueUpdated(end == End::Start ? startValue : finishValue); }
  engine::Tween Begin(engine::TweenOptions options) override;
};

template <class Target>
class AnimationOf : public AbstractAnimation {
 public:
  using AbstractAnimation::AbstractAnimation;
  engine::Ref<Target> element;

 protected:
  bool HasTarget() const override { return element.IsAlive(); }
};

class AniChangeLocalPosition : public AnimationOf<engine::Node> {
 public:
  using AnimationOf::AnimationOf;
  engine::Vec3 startPosition, finishPosition;

 private:
  void Put(End end) override;
  engine::Tween Begin(engine::TweenOptions options) override;
};

class AniChangeLocalRotation : public AnimationOf<engine::Node> {
 public:
  using AnimationOf::AnimationOf;
  engine::Vec3 startRotation, finishRotation;  // degrees

 private:
  void Put(End end) override;
  engine::Tween Begin(engine::TweenOptions options) override;
};

class AniChangeLocalScale : public AnimationOf<engine::Node> {
 public:
  using AnimationOf::AnimationOf;
  engine::Vec3 startSize, finishSize{1, 1, 1};

 private:
  void Put(End end) override;
  engine::Tween Begin(engine::TweenOptions options) override;
};

class AniRotateTransform : public AnimationOf<engine::Node> {
 public:
  enum class Space { Local, World };
  using AnimationOf::AnimationOf;
  engine::Vec3 amount;  // degrees
  Space space = Space::Local;

 private:
  engine::Tween Begin(engine::TweenOptions options) override;
};

// About the place where the element is when it is run.
class AniShakeTransform : public AnimationOf<engine::Node> {
 public:
  using AnimationOf::AnimationOf;
  engine::Vec3 intensity;

 private:
  engine::Tween Begin(engine::TweenOptions options) override;
};

}  // namespace ui
