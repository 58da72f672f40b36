#pragma once

#include "engine/anim/tween.h"
#include "engine/render/cameras/virtual_camera.h"

namespace player {

// Widens and narrows the view, for aiming.
class FieldOfView : public engine::Component {
 public:
  void Init(engine::VirtualCamera& camera);
  void SetFov(float degrees);
  void RestoreFov() { SetFov(_initialFov); }
  void SetCameraFov(float degrees);  // at once

  void OnEnabled() override;

 private:
  void AnimateCameraFov(float from, float to);

  engine::Ref<engine::VirtualCamera> _cam;
  float _initialFov = 0, _targetFov = 0;
  engine::Tween _animation;
};

}  // namespace player
