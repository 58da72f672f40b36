#pragma once

#include "engine/scene/component.h"
#include "engine/scene/node.h"

namespace player {

class CameraLook;
class CameraRayCast;

// Something that the view is drawn to while a weapon asks for it.
class AimAssistTarget : public engine::Component {
 public:
  engine::Ref<engine::Node> target;  // the point to aim at
};

// Pulls the look towards a target near the middle of the screen.
class AimAssist : public engine::Component {
 public:
  explicit AimAssist(float radius = 0.4f) : radius(radius) {}
  float radius;        // metres beside the line of sight
  float strength = 0;  // of the weapon in hand

  void OnStarted() override;
  void OnFixedUpdate() override;
  void OnUpdate() override;

 private:
  CameraLook* _cameraLook = nullptr;
  const CameraRayCast* _sight = nullptr;
  engine::Ref<engine::Node> _target;
  float _restsUntil = 0;  // game time
};

}  // namespace player
