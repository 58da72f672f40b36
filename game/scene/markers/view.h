#pragma once

#include "engine/math/vec.h"
#include "game/core/base/tags_layers.h"

namespace engine {
class Node;
struct Touch;
}  // namespace engine

namespace scene {

// Who sees what. Directions need not have length 1.
class View {
 public:
  // Near enough: other distances count ahead and behind.
  static bool IsTargetInView(engine::Vec3 position, engine::Vec3 viewDirection, engine::Vec3 target,
                             float frontDistance, float backDistance);
  static bool IsFacingInAngle(engine::Vec3 viewer, engine::Vec3 viewDirection, engine::Vec3 target,
                              float angle);
  // Close by, or ahead and not far: whatever went there would vanish before his eyes.
  static bool IsNoticed(const engine::Node& camera, engine::Vec3 target);
  static bool IsViewBlocked(engine::Vec3 viewer, engine::Vec3 target, core::LayerMask layers);
};

class UIView {
 public:
  // Whether this finger belongs to the interface and not to the game.
  static bool IsOverUI(int finger);
  // Whether it becomes the game's in this frame: it comes down beside all buttons, or slides off one.
  static bool ComesToGame(const engine::Touch& touch);
};

}  // namespace scene
