#include "game/map/guides/navigation_arrow.h"

#include "engine/scene/node.h"
#include "game/core/base/easing.h"
#include "game/player/player_handler.h"

namespace map {

using core::EasingMap;
using core::EasingName;
using engine::Vec3;

constexpr float kTip = 55;  // degrees

void NavigationArrow::Animate(engine::Node* target) {
  if (GetNode().IsBeingDestroyed()) return;
  _activeTarget = target;
  _scaling.Stop();
  if (target) {
    _followed = target;
    GetNode().SetLocalScale({});
    GetNode().SetActive(true);
    _scaling = engine::TweenLocalScale(
        GetNode(), {}, Vec3::One(),
        {.duration = UpScaleDuration, .ease = EasingMap::GetEasing(EasingName::EaseOutBack)});
    return;
  }
  auto hide = [this] {
    GetNode().SetActive(false);
    _followed.Clear();
  };
  _scaling = engine::TweenLocalScale(GetNode(), Vec3::One(), {},
                                     {.duration = DownScaleDuration,
                                      .ease = EasingMap::GetEasing(EasingName::EaseInBack),
                                      .onComplete = hide});
}

void NavigationArrow::LateUpdateFrame() {
  if (!_activeTarget.IsEmpty() && !_activeTarget) Animate(nullptr);  // nobody else notices that it is gone
  engine::Node* camera = _playerHandler ? _playerHandler->GetCameraTransform() : nullptr;
  if (!camera) return;
  Vec3 offset =
      _playerHandler->GetPlayerMode() == player::PlayerMode::Driver ? drivingModeOffset : walkingModeOffset;
  GetNode().SetPosition(camera->Position() + camera->Rotation() * offset);
  if (_followed) GetNode().LookAt(_followed->Position());
  if (!model) return;
  model->SetLocalScale(Vec3::One() * offset.z);
  // It hangs above the eye: tipped towards it, it reads like a sign, with "ahead" upwards.
  model->SetRotation(engine::Quat::AngleAxis(-kTip, camera->Rotation() * Vec3::Right()) *
                     GetNode().Rotation());
}

}  // namespace map
