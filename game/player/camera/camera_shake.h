#pragma once

#include "engine/anim/tween.h"
#include "engine/scene/component.h"

namespace player {

// Shakes the picture. Sits on the camera and moves it after it has been put in its place for the frame.
class CameraShake : public engine::Component {
 public:
  void Shake(float metres, float seconds);  // less and less; a new one takes the place of the one before

  void OnCreated() override;
  void OnLateUpdate() override;
  int UpdateOrder() const override { return 1001; }  // after the scene's root

 private:
  engine::Ref<engine::Node> _offset;
  engine::Tween _shaking;
};

}  // namespace player
