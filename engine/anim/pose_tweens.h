#pragma once
// Tweens of a node's place in the world, and of rotations that take the shortest way. They begin where the node is
// when they are made.

#include "engine/anim/tween.h"

namespace engine {

Tween TweenWorldPosition(Node& node, Vec3 to, TweenOptions options);
Tween TweenWorldRotation(Node& node, const Quat& to, TweenOptions options);
Tween TweenLocalOrientation(Node& node, const Quat& to, TweenOptions options);

}  // namespace engine
