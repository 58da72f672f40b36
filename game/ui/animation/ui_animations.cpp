#include "game/ui/animation/ui_animations.h"

#include "engine/engine.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/ui_tweens.h"

namespace ui {

using engine::Color;
using engine::TheTweens;
using engine::Tween;
using engine::TweenOptions;

void UIAniChangeCanvasGroupAlpha::Put(End end) {
  element->alpha = end == End::Start ? startAlpha : finishAlpha;
}
Tween UIAniChangeCanvasGroupAlpha::Begin(TweenOptions options) {
  if (parameters.isRelative) return engine::TweenAlpha(*element, finishAlpha, std::move(options));
  return engine::TweenAlpha(*element, startAlpha, finishAlpha, std::move(options));
}

void UIAniChangeGradientColor::Put(End end) {
  if (end == End::Start && parameters.isRelative) return;
  element->gradient = end == End::Start ? topColorStart : topColorFinish;
  element->color = end == End::Start ? bottomColorStart : bottomColorFinish;
}
Tween UIAniChangeGradientColor::Begin(TweenOptions options) {
  engine::Image& image = *element;
  Color top = parameters.isRelative ? image.gradient : topColorStart;
  Color bottom = parameters.isRelative ? image.color : bottomColorStart;
  auto step = [&image, top, bottom, topTo = topColorFinish, bottomTo = bottomColorFinish](float share) {
    image.gradient = Color::Lerp(top, topTo, share);
    image.color = Color::Lerp(bottom, bottomTo, share);
  };
  return TheTweens().Run(&image, step, std::move(options));
}

void UIAniChangeGradientRotation::Put(End end) {
  element->gradientAngle = end == End::Start ? startValue : finishValue;
}
Tween UIAniChangeGradientRotation::Begin(TweenOptions options) {
  engine::Image& image = *element;
  return TheTweens().Float(
      &image, startValue, finishValue, [&image](float angle) { image.gradientAngle = angle; },
      std::move(options));
}

void UIAniChangeGraphicColor::Put(End end) { graphic->color = end == End::Start ? startColor : finishColor; }
Tween UIAniChangeGraphicColor::Begin(TweenOptions options) {
  if (parameters.isRelative) return engine::TweenColor(*graphic, finishColor, std::move(options));
  return engine::TweenColor(*graphic, startColor, finishColor, std::move(options));
}

void UIAniMoveAnchoredPosition::Put(End end) {
  element->SetPosition((end == End::Start ? startPosition : finishPosition)->Position());
}
Tween UIAniMoveAnchoredPosition::Begin(TweenOptions options) {
  engine::Vec2 to = finishPosition->Position();
  if (parameters.isRelative) return engine::TweenPosition(*element, to, std::move(options));
  return engine::TweenPosition(*element, startPosition->Position(), to, std::move(options));
}

void UIAniChangeImageColor::Put(End end) {
  if (image) image->color = end == End::Start ? startColor : finishColor;
}
Tween UIAniChangeImageColor::Begin(TweenOptions options) {
  if (!image) return DummyRun(std::move(options));
  if (!parameters.isRelative) return engine::TweenColor(*image, startColor, finishColor, std::move(options));
  options.unscaled = false;
  return engine::TweenColor(*image, finishColor, std::move(options));
}

void UIAniChangeImageSprite::Put(End end) {
  if (image) image->SetSprite(end == End::Start ? startSprite : finishSprite);
}
Tween UIAniChangeImageSprite::Begin(TweenOptions options) {
  auto putFirst = [this](End end, std::function<void()>& callback) {
    callback = [this, end, then = callback] {
      Put(end);
      then();
    };
  };
  if (!parameters.isRelative) putFirst(End::Start, options.onStart);
  putFirst(End::Finish, options.onComplete);
  return DummyRun(std::move(options));
}

void UIAniChangeShadowColor::Put(End end) {
  if (shadow) shadow->shadowColor = end == End::Start ? startColor : finishColor;
}
Tween UIAniChangeShadowColor::Begin(TweenOptions options) {
  if (!shadow) return DummyRun(std::move(options));
  engine::Image& image = *shadow;
  Color from = parameters.isRelative ? image.shadowColor : startColor;
  return TheTweens().Run(
      &image, [&image, from, to = finishColor](float t) { image.shadowColor = Color::Lerp(from, to, t); },
      std::move(options));
}

}  // namespace ui
