#pragma once

#include "engine/scene/node.h"
#include "game/player/movement/player_controller.h"

namespace player {

// Keeps a point at the player's eyes. It follows smoothly, so steps and crouching are soft; the camera stands there.
class SetCameraReferencePosition : public engine::Component {
 public:
  static constexpr float kBelowTop = 0.1f;  // metres under the capsule's top
  static constexpr float kFollow = 25;      // share of the way a second

  engine::Ref<engine::Node> cameraReference;

  void SetPosition();
  void Snap();  // there at once

  void OnStarted() override { Snap(); }
  void OnUpdate() override { SetPosition(); }
  int UpdateOrder() const override { return kRigState + 1; }

 private:
  engine::Vec3 Target() const;
};

}  // namespace player
