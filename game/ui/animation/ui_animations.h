#pragma once
// Animations of one tween each, for what only the interface has. Gradients and shadows are an Image's.

#include "game/ui/animation/animations.h"

namespace engine {
class Box;
class CanvasGroup;
class Graphic;
class Image;
class Sprite;
}  // namespace engine

namespace ui {

class UIAniChangeCanvasGroupAlpha : public AnimationOf<engine::CanvasGroup> {
 public:
  using AnimationOf::AnimationOf;
  float startAlpha = 0, finishAlpha = 1;

 private:
  void Put(End end) override;
  engine::Tween Begin(engine::TweenOptions options) override;
};

class UIAniChangeGradientColor : public AnimationOf<engine::Image> {
 public:
  using AnimationOf::AnimationOf;
  engine::Color topColorStart, topColorFinish, bottomColorStart, bottomColorFinish;

 private:
  void Put(End end) override;
  engine::Tween Begin(engine::TweenOptions options) override;
};

// Never relative.
class UIAniChangeGradientRotation : public AnimationOf<engine::Image> {
 public:
  using AnimationOf::AnimationOf;
  float startValue = 0, finishValue = 360;  // degrees

 private:
  void Put(End end) override;
  engine::Tween Begin(engine::TweenOptions options) override;
};

class UIAniChangeGraphicColor : public AbstractAnimation {
 public:
  using AbstractAnimation::AbstractAnimation;
  engine::Ref<engine::Graphic> graphic;
  engine::Color startColor, finishColor;

 private:
  bool HasTarget() const override { return graphic.IsAlive(); }
  void Put(End end) override;
  engine::Tween Begin(engine::TweenOptions options) override;
};

// From one marker's position to another's.
class UIAniMoveAnchoredPosition : public AnimationOf<engine::Box> {
 public:
  using AnimationOf::AnimationOf;
  engine::Ref<engine::Box> startPosition, finishPosition;

 private:
  void Put(End end) override;
  engine::Tween Begin(engine::TweenOptions options) override;
};

// --- Without their target, these still start and complete on time. ---

// A relative one always stands still in a pause.
class UIAniChangeImageColor : public AbstractAnimation {
 public:
  using AbstractAnimation::AbstractAnimation;
  engine::Ref<engine::Image> image;
  engine::Color startColor, finishColor;

 private:
  void Put(End end) override;
  engine::Tween Begin(engine::TweenOptions options) override;
};

class UIAniChangeImageSprite : public AbstractAnimation {
 public:
  using AbstractAnimation::AbstractAnimation;
  engine::Ref<engine::Image> image;
  const engine::Sprite* startSprite = nullptr;
  const engine::Sprite* finishSprite = nullptr;

 private:
  void Put(End end) override;
  engine::Tween Begin(engine::TweenOptions options) override;
};

class UIAniChangeShadowColor : public AbstractAnimation {
 public:
  using AbstractAnimation::AbstractAnimation;
  engine::Ref<engine::Image> shadow;
  engine::Color startColor, finishColor;

 private:
  void Put(End end) override;
  engine::Tween Begin(engine::TweenOptions options) override;
};

}  // namespace ui
