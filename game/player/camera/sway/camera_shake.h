#pragma once

#include "engine/anim/tween.h"
#include "engine/scene/component.h"

namespace player {

// Shakes the picture. Sits on the camera and moves it after it has been put in its place for the frame.
class CameraShake : public engine::Component {
 public:
  // Less and less. It takes the place of the one before, unless that still shakes harder.
  void Shake(float metres, float seconds);

  void OnCreated() override;
  void OnLateUpdate() override;
  int UpdateOrder() const override { return 1001; }  // after the scene's root

 private:
  engine::Ref<engine::Node> _offset;
  engine::Tween _shaking;
  float _metres = 0, _start = 0, _end = 0;  // of the latest; game time
};

}  // namespace player
