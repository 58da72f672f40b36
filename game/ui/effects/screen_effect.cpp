#include "game/ui/effects/screen_effect.h"

#include "engine/engine.h"
#include "engine/scene/node.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

namespace ui {

using engine::Wait;

void CanvasCounter::In() { Set(_count + 1); }
void CanvasCounter::Out() { Set(_count - 1); }
void CanvasCounter::Reset() { Set(0); }

void CanvasCounter::Set(int count) {
  _count = std::max(0, count);
  GetNode().Require<engine::Canvas>().SetEnabled(_count > 0);
}

engine::Node& ScreenEffect::Body() const { return GetNode().Child(0); }

void ScreenEffect::Begin(engine::Routine show) {
  if (!_isRunning) GetNode().GetInParents<CanvasCounter>()->In();
  Abort();
  _isRunning = true;
  Body().SetActive(true);
  StartCoroutine(RunAndEnd(std::move(show)));
}

engine::Routine ScreenEffect::RunAndEnd(engine::Routine show) {
  co_yield std::move(show);
  Halt();
  GetNode().GetInParents<CanvasCounter>()->Out();
}

void ScreenEffect::Abort() {
  StopAllCoroutines();
  Halt();
}

void ScreenEffect::Halt() {
  engine::TheTweens().StopAll(*this);
  Body().SetActive(false);
  _isRunning = false;
}

Wait ScreenEffect::Animate(float from, float to, Setter set, engine::TweenOptions options) {
  if (options.delay <= 0) set(from);
  return Wait::For(engine::TheTweens().Float(this, from, to, std::move(set), std::move(options)).End());
}

Wait ScreenEffect::MoveBody(engine::Vec2 from, engine::Vec2 to, engine::TweenOptions options) {
  auto& box = Body().Require<engine::Box>();
  return Animate(
      0, 1, [&box, from, to](float share) { box.SetPosition(from + (to - from) * share); },
      std::move(options));
}

void ScreenEffect::Rock(engine::Node& node, float from, float to, float seconds, engine::Ease ease) {
  Animate(from, to, [&node](float degrees) { node.SetLocalRotation(engine::Quat::FromEuler(0, 0, degrees)); },
          {.duration = seconds, .ease = ease, .loop = engine::Loop::PingPong});
}

void ScreenEffect::TurnGradient(engine::Node& node, float secondsPerTurn) {
  Animate(0, 360, [&image = node.Require<engine::Image>()](float degrees) { image.gradientAngle = degrees; },
          {.duration = secondsPerTurn, .ease = engine::ease::Linear, .loop = engine::Loop::Restart});
}

void SetSize(engine::Node& node, float size) { node.SetLocalScale({size, size, 1}); }

}  // namespace ui
