#pragma once
// What the short shows over the display have in common.

#include <functional>

#include "engine/anim/tween.h"
#include "engine/scene/component.h"

namespace engine {
class Canvas;
class FeedbackPlayer;
}  // namespace engine

namespace ui {

// Keeps the canvas beside it switched on only while something counts on it.
class CanvasCounter : public engine::Component {
 public:
  void In();
  void Out();  // never below 0
  void Reset();

 private:
  void Set(int count);
  int _count = 0;
};

// One show with one set of objects: begun again while it runs, it starts afresh. It lies below a CanvasCounter,
// and its first child, its body, is switched on while it runs.
class ScreenEffect : public engine::Component {
 public:
  // Stops and hides it, and leaves the canvas's count to the caller.
  void Abort();
  bool IsRunning() const { return _isRunning; }

 protected:
  using Setter = std::function<void(float)>;

  void Begin(engine::Routine show);
  engine::Node& Body() const;

  // On game time, and ended with the show. Yield the result to wait for it.
  engine::Wait Animate(float from, float to, Setter set, engine::TweenOptions options);
  engine::Wait MoveBody(engine::Vec2 from, engine::Vec2 to, engine::TweenOptions options);
  void Rock(engine::Node& node, float from, float to, float seconds,
            engine::Ease ease);  // degrees, to and fro
  void TurnGradient(engine::Node& node, float secondsPerTurn);

 private:
  engine::Routine RunAndEnd(engine::Routine show);
  void Halt();
  bool _isRunning = false;
};

void SetSize(engine::Node& node, float size);

}  // namespace ui
