/*
 * Starts tweens that read the node's present pose at once, before any delay, and set a blend of it
 * and the goal at each step. The node is also the owner, so no step uses the captured reference
 * after it has died.
 */
#include "engine/anim/pose_tweens.h"

#include "engine/engine.h"
#include "engine/scene/node.h"

namespace engine {

Tween TweenWorldPosition(Node& node, Vec3 to, TweenOptions options) {
  return TheTweens().Value<Vec3>(
      &node, node.Position(), to, [&node](Vec3 at) { node.SetPosition(at); }, std::move(options));
}

Tween TweenWorldRotation(Node& node, const Quat& to, TweenOptions options) {
  // The goal is captured by value, because the caller's quaternion may be gone when the steps run.
  auto turn = [&node, from = node.Rotation(), to](float t) { node.SetRotation(Quat::Slerp(from, to, t)); };
  return TheTweens().Run(&node, turn, std::move(options));
}

Tween TweenLocalOrientation(Node& node, const Quat& to, TweenOptions options) {
  auto turn = [&node, from = node.LocalRotation(), to](float t) {
    node.SetLocalRotation(Quat::Slerp(from, to, t));
  };
  return TheTweens().Run(&node, turn, std::move(options));
}

}  // namespace engine
