/*
 * Holds an arrow at a fixed offset before the camera and turns it to a target. Animate grows or
 * shrinks the node, while LateUpdateFrame places it and scales the model below it, so the two
 * scales multiply and neither overwrites the other. The followed node outlives the active one
 * until the shrinking ends, which keeps the arrow aimed while it goes. Without Init there is no
 * camera, and the frame's work ends early.
 */
#include "game/map/guides/navigation_arrow.h"

#include <algorithm>

#include "engine/engine.h"
#include "engine/render/cameras/camera.h"
#include "engine/scene/node.h"
#include "engine/ui/ui.h"
#include "game/core/base/easing.h"
#include "game/core/base/tags_layers.h"
#include "game/player/player_handler.h"
#include "game/ui/world/keeps_arrow_off.h"

namespace map {

using core::EasingMap;
using core::EasingName;
using engine::Vec3;

constexpr float kTip = 55;  // degrees

// 0 up to 4.5% of the screen's height from such a text, 1 from 8% on: at 6.25% the arrow has half
// its size.
static float SizeBeforeTexts(Vec3 arrow) {
  constexpr float kCovers = 0.045f, kClear = 0.08f;  // of the screen's height
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera) return 1;
  const Vec3 at = camera->ToScreen(arrow);
  const float away = ui::KeepsArrowOff::DistanceFrom({at.x, at.y}, *camera) / engine::TheUi().ScreenSize().y;
  return engine::Clamp01(engine::InverseLerp(kCovers, kClear, away));
}

// Takes the larger of two shares, so either a wide angle or a long distance is enough for full
// size. On foot, 7° apart gives 0.5, and so does a target 22.5 m away.
float NavigationArrow::SizeBefore(Vec3 toTarget, Vec3 toArrow, bool drives) {
  const float tall = drives ? 5.6f : 1.8f, near = drives ? 45 : 20, far = near + (drives ? 10 : 5);  // metres
  constexpr float kCovers = 5, kClear = 9;  // degrees
  const float reach = toTarget.Flat().Length() / std::max(toArrow.Flat().Length(), 0.01f);
  // Of the target's height, takes the point nearest to the line from the eye through the arrow. On
  // foot, with the arrow 0.09 m up and 0.3 m ahead and the target 10 m away and 1.6 m down, that
  // line passes at 3 m, so its top at 0.2 m counts.
  toTarget.y = engine::Clamp(toArrow.y * reach, toTarget.y, toTarget.y + tall);
  return std::max(engine::Clamp01(engine::InverseLerp(kCovers, kClear, Vec3::Angle(toTarget, toArrow))),
                  engine::Clamp01(engine::InverseLerp(near, far, toTarget.Length())));
}

engine::Quat NavigationArrow::Lean(Vec3 way, Vec3 right) {
  // The right factor works first: the arrow is turned along the ground, then tipped about the
  // camera's right. A way straight up or down has no flat direction to turn to.
  return engine::Quat::AngleAxis(-kTip, right) * engine::Quat::LookRotation(way.Flat());
}

void NavigationArrow::Animate(engine::Node* target) {
  if (GetNode().IsBeingDestroyed()) return;
  _activeTarget = target;
  _scaling.Stop();
  if (target) {
    _followed = target;
    // Nothing must be left of its old size when it is switched on, or it could flash up before it
    // grows.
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
  // Not empty yet null means that the target was set and then destroyed. Animate empties the
  // reference, so this runs once.
  if (!_activeTarget.IsEmpty() && !_activeTarget) Animate(nullptr);  // nobody else notices that it is gone
  engine::Node* camera = _playerHandler ? _playerHandler->GetCameraTransform() : nullptr;
  if (!camera) return;
  const bool drives = _playerHandler->GetPlayerMode() == player::PlayerMode::Driver;
  const Vec3 offset = drives ? drivingModeOffset : walkingModeOffset;
  GetNode().SetPosition(camera->Position() + camera->Rotation() * offset);
  // After the move, since the direction depends on where the arrow now stands.
  if (_followed) GetNode().LookAt(_followed->Position());
  if (!model) return;
  // On foot it is drawn with what he holds: over the wall that he stands close to.
  static const int kHandsLayer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerFpsItems);
  model->layer = drives ? GetNode().layer : kHandsLayer;
  const Vec3 eye = camera->Position();
  float size = _followed ? SizeBefore(_followed->Position() - eye, GetNode().Position() - eye, drives) : 1;
  size = std::min(size, SizeBeforeTexts(GetNode().Position()));
  model->SetLocalScale(Vec3::One() * (offset.z * size));
  const Vec3 way = GetNode().Forward();
  // Within about 6° of straight up or down it keeps its last rotation.
  if (way.Flat().Length() > 0.1f) model->SetRotation(Lean(way, camera->Rotation() * Vec3::Right()));
}

}  // namespace map
