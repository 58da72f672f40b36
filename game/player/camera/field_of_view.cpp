/*
 * Keeps a target angle for one camera and brings the camera there, by a tween while the component
 * is active and at once while it is not.
 */
#include "game/player/camera/field_of_view.h"

#include "engine/engine.h"

namespace player {

constexpr float kDuration = 0.2f;  // seconds

void FieldOfView::Init(engine::VirtualCamera& camera) {
  _cam = camera;
  _initialFov = _targetFov = camera.fieldOfView;
}

void FieldOfView::SetFov(float degrees) {
  _targetFov = degrees;
  if (!_cam) return;
  if (IsActive()) {
    AnimateCameraFov(_cam->fieldOfView, degrees);
  } else {
    SetCameraFov(degrees);
  }
}

void FieldOfView::SetCameraFov(float degrees) {
  if (_cam) _cam->fieldOfView = degrees;
}

void FieldOfView::AnimateCameraFov(float from, float to) {
  _animation.Stop();
  _animation = engine::TheTweens().Float(this, from, to, [this](float fov) { SetCameraFov(fov); },
                                         {.duration = kDuration});
}

void FieldOfView::OnEnabled() {
  if (!_cam) return;
  // A tween that was cut short would leave the camera between two angles, so the view goes
  // straight to the last target.
  _animation.Stop();
  SetCameraFov(_targetFov);
}

}  // namespace player
