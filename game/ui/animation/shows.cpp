#include "game/ui/animation/shows.h"

#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "game/ui/animation/ui_animations.h"

namespace ui::shows {
namespace {

using core::EasingName;
using engine::Loop;
using engine::Node;
using engine::Vec2;

AbstractRunnable& Fade(Node& node, float from, float to, float seconds) {
  auto* found = node.GetComponent<engine::CanvasGroup>();
  engine::CanvasGroup& group = found ? *found : node.AddComponent<engine::CanvasGroup>();
  auto& fade = node.AddComponent<AniFloatProgress>(
      AnimationParameters{.duration = seconds, .easingName = EasingName::EaseOut});
  fade.startValue = from;
  fade.finishValue = to;
  fade.onValueUpdated.Add(&group, [&group, to](float alpha) {
    group.alpha = alpha;
    group.blocksTouches = alpha > 0 && to > 0;
  });
  return fade;
}

AbstractRunnable& Scale(Node& node, float from, float to, AnimationParameters parameters) {
  auto& scale = node.AddComponent<AniChangeLocalScale>(parameters);
  scale.element = node;
  scale.startSize = {from, from, 1};
  scale.finishSize = {to, to, 1};
  return scale;
}

AbstractRunnable& Move(Node& node, Vec2 from, Vec2 to, AnimationParameters parameters) {
  auto& box = node.Require<engine::Box>();
  auto& move = node.AddComponent<AniFloatProgress>(parameters);
  move.onValueUpdated.Add(&box, [&box, home = box.Position(), from, to](float share) {
    box.SetPosition(home + from + (to - from) * share);
  });
  return move;
}

}  // namespace

AbstractRunnable& FadeIn(Node& node, float seconds) { return Fade(node, 0, 1, seconds); }
AbstractRunnable& FadeOut(Node& node, float seconds) { return Fade(node, 1, 0, seconds); }

AbstractRunnable& PopIn(Node& node, float fromSize, float seconds) {
  return Together(node,
                  {FadeIn(node, seconds * 0.6f),
                   Scale(node, fromSize, 1, {.duration = seconds, .easingName = EasingName::EaseOutBack})});
}

AbstractRunnable& SlideIn(Node& node, Vec2 away, float seconds) {
  return Together(node, {FadeIn(node, seconds * 0.6f),
                         Move(node, away, {}, {.duration = seconds, .easingName = EasingName::EaseOutBack})});
}

AbstractRunnable& SlideOut(Node& node, Vec2 away, float seconds) {
  return Together(node, {FadeOut(node, seconds),
                         Move(node, {}, away, {.duration = seconds, .easingName = EasingName::EaseIn})});
}

AbstractRunnable& Punch(Node& node, float size, float seconds) {
  return Scale(node, size, 1, {.duration = seconds, .easingName = EasingName::EaseOutBack});
}

AbstractRunnable& Shake(Node& node, float units, float seconds) {
  auto& shake = node.AddComponent<AniShakeTransform>(AnimationParameters{.duration = seconds});
  shake.element = node;
  shake.intensity = {units, units / 4, 0};
  return shake;
}

AbstractRunnable& Hold(Node& node, float seconds) {
  return node.AddComponent<AniFloatProgress>(AnimationParameters{.duration = seconds});
}

AbstractRunnable& Pulse(Node& node, float size, float seconds) {
  return Scale(node, 1, size, {.duration = seconds, .loopType = Loop::PingPong});
}

AbstractRunnable& Spin(Node& node, float secondsPerTurn) {
  auto& spin = node.AddComponent<AniRotateTransform>(AnimationParameters{
      .duration = secondsPerTurn, .easingName = EasingName::EaseLinear, .loopType = Loop::Restart});
  spin.element = node;
  spin.amount = {0, 0, -360};
  return spin;
}

AbstractRunnable& Flash(engine::Graphic& graphic, engine::Color color, float seconds) {
  auto& flash = graphic.GetNode().AddComponent<UIAniChangeGraphicColor>(
      AnimationParameters{.duration = seconds, .loopType = Loop::PingPong});
  flash.graphic = graphic;
  flash.startColor = graphic.color;
  flash.finishColor = color;
  return flash;
}

AbstractRunnable& Sequence(Node& node, Runnables steps) {
  return node.AddComponent<AniSequenceGroup>(std::move(steps));
}
AbstractRunnable& Together(Node& node, Runnables parts) {
  return node.AddComponent<AniParallelGroup>(std::move(parts));
}

AbstractRunnable& InPauseToo(AbstractRunnable& animation) {
  if (auto* single = dynamic_cast<AbstractAnimation*>(&animation)) single->parameters.ignoreTimeScale = true;
  if (auto* group = dynamic_cast<AniGroup*>(&animation)) {
    for (auto& child : group->Animations()) InPauseToo(*child);
  }
  return animation;
}

}  // namespace ui::shows
