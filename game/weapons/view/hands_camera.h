#pragma once

#include "engine/scene/component.h"

namespace engine {
class Camera;
class VirtualCamera;
}  // namespace engine

namespace weapons {

// Draws the player's arms and what they hold over the world, so that no wall cuts them off, as long as the world
// is seen through his eyes. Stands below those eyes.
class HandsCamera : public engine::Component {
 public:
  HandsCamera(engine::VirtualCamera& eyes, float narrowest);
  static uint32_t Layers();  // that it alone shows

  void OnCreated() override;
  void OnLateUpdate() override;

 private:
  engine::Ref<engine::VirtualCamera> _eyes;
  engine::Camera* _camera = nullptr;
  float _narrowest;  // degrees: a scope magnifies the world, not itself
};

}  // namespace weapons
