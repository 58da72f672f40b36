#pragma once
// Tweens of what the interface shows. Without `from` they begin at the present value when they start.

#include "engine/anim/tween.h"

namespace engine {

class Box;
class CanvasGroup;
class Graphic;

Tween TweenPosition(Box& box, Vec2 to, TweenOptions options);
Tween TweenPosition(Box& box, Vec2 from, Vec2 to, TweenOptions options);
Tween TweenAlpha(CanvasGroup& group, float to, TweenOptions options);
Tween TweenAlpha(CanvasGroup& group, float from, float to, TweenOptions options);
Tween TweenColor(Graphic& graphic, Color to, TweenOptions options);
Tween TweenColor(Graphic& graphic, Color from, Color to, TweenOptions options);

// As the look wants it: screens arrive with a small overshoot in 0.25 s and leave in 0.15 s. The element is
// switched on at the start and off at the end. Both go on in a pause.
Tween ShowElement(Node& element);
Tween HideElement(Node& element);

}  // namespace engine
