#pragma once
// The usual animations, ready made. Each is added to the node that it moves and runs on game time.
//
//   show = shows::PopIn(*panel);
//   notice = shows::Sequence(*panel, {shows::PopIn(*panel), shows::Hold(*panel, 2), shows::FadeOut(*panel)});

#include "engine/scene/node.h"
#include "game/ui/animation/groups.h"

namespace engine {
class Graphic;
}

namespace ui::shows {

constexpr float kIn = 0.25f, kOut = 0.15f;  // seconds: how things arrive and leave everywhere

// What has faded out lets fingers through, until it fades in again.
AbstractRunnable& FadeIn(engine::Node& node, float seconds = kOut);
AbstractRunnable& FadeOut(engine::Node& node, float seconds = kOut);
// Fades in and grows from this size, with a small overshoot.
AbstractRunnable& PopIn(engine::Node& node, float fromSize = 0.6f, float seconds = kIn);
// Between the box's present position and one so far from it, fading.
AbstractRunnable& SlideIn(engine::Node& node, engine::Vec2 away, float seconds = kIn);
AbstractRunnable& SlideOut(engine::Node& node, engine::Vec2 away, float seconds = kOut);
// Jumps to this size and settles again.
AbstractRunnable& Punch(engine::Node& node, float size = 1.3f, float seconds = kIn);
AbstractRunnable& Shake(engine::Node& node, float units = 16, float seconds = 0.4f);
AbstractRunnable& Hold(engine::Node& node, float seconds);

// --- until they are stopped ---
AbstractRunnable& Pulse(engine::Node& node, float size = 1.08f, float seconds = 0.5f);
AbstractRunnable& Spin(engine::Node& node, float secondsPerTurn);
// Between its present colour and this one.
AbstractRunnable& Flash(engine::Graphic& graphic, engine::Color color, float seconds = 0.35f);

AbstractRunnable& Sequence(engine::Node& node, Runnables steps);
AbstractRunnable& Together(engine::Node& node, Runnables parts);

// Makes an animation, and all in it, go on while the game is paused.
AbstractRunnable& InPauseToo(AbstractRunnable& animation);

}  // namespace ui::shows
