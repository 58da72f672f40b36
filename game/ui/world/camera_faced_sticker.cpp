/*
 * Turns a sign towards the main camera after the world has moved, holding it above a target or
 * where it stands. Initialize supplies the target, and OnLateUpdate sets place, rotation and size
 * before KeepTextLegible shifts the sign sideways. That order matters, since the shift is measured
 * from the finished pose and scale.
 */
#include "game/ui/world/camera_faced_sticker.h"

#include <algorithm>

#include "engine/engine.h"
#include "engine/render/cameras/camera.h"
#include "engine/ui/box.h"
#include "engine/ui/ui.h"
#include "game/core/screens/keeps_markers_off.h"

namespace ui {

using engine::Vec3;

void CameraFacedSticker::Initialize(engine::Node* target, float targetOffset) {
  // The first target is kept separately, so that OnEnabled can restore it when the current one is
  // empty.
  startTarget = _target = target;
  offset = targetOffset;
}

void CameraFacedSticker::OnEnabled() {
  if (!_target) _target = startTarget;
}

void CameraFacedSticker::OnLateUpdate() {
  // Not always the player's own: a knock-out and a scene are seen by another, which would read it from behind.
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera || (!_target && !keepPosition)) return;
  Vec3 place = keepPosition ? GetNode().Position() : _target->Position() + _target->Up() * offset;
  Vec3 facing = camera->GetNode().Position() - place;
  if (blockPitchRotation) facing.y = 0;
  // A camera at the sign's own place gives no direction to turn to; with pitch blocked, one
  // straight above does the same.
  if (facing.SqrLength() < 1e-6f) return;
  GetNode().SetPose(place, engine::Quat::LookRotation(facing));
  // With a limit of 4, a camera 1 metre away gives a scale of 0.25; from 4 metres on the sign has
  // full size.
  if (shrinksWithin > 0)
    GetNode().SetLocalScale(Vec3::One() * std::min(facing.Length() / shrinksWithin, 1.0f));
  if (text) KeepTextLegible(*camera);
}

void CameraFacedSticker::KeepTextLegible(const engine::Camera& camera) {
  constexpr float kGap = 0.015f;    // of the screen's height
  constexpr float kInHand = 0.22f;  // of its width: there stands what he holds
  const engine::Vec2 screen = engine::TheUi().ScreenSize();
  const Vec3 right = camera.GetNode().Right(), middle = camera.ToScreen(GetNode().Position());
  if (middle.z <= 0 || middle.x < 0 || middle.x > screen.x) return;  // he is out of the picture
  // Projecting a point one metre to the right gives the pixels per metre at the sign's depth.
  const float metre = camera.ToScreen(GetNode().Position() + right).x - middle.x;
  const engine::Vec2 half = text->ActualSize() * text->GetNode().Parent()->Scale().x * metre / 2;
  // The inner maximum keeps the upper bound from falling below the lower one, which std::clamp
  // requires, when the text is too wide.
  float x = std::clamp(middle.x, half.x, std::max(half.x, screen.x * (1 - kInHand) - half.x));
  for (const engine::Rect& part : core::KeepsMarkersOff::Places()) {
    if (middle.y + half.y < part.y || middle.y - half.y > part.Top()) continue;
    // A part in the left half pushes the text right, one in the right half pushes it left, and one
    // across the middle does neither.
    if (part.Right() < screen.x / 2) x = std::max(x, part.Right() + half.x + kGap * screen.y);
    if (part.x > screen.x / 2) x = std::min(x, part.x - half.x - kGap * screen.y);
  }
  GetNode().SetPosition(GetNode().Position() + right * ((x - middle.x) / metre));
}

engine::make::Element FacingSheet(std::string name, float width, float height, float metresPerUnit) {
  return engine::make::Sheet(std::move(name), width, height, metresPerUnit).Do([](engine::Node& node) {
    // A sticker's forward points at the viewer, so the sheet is turned round to be read from that
    // side.
    node.SetLocalRotation(engine::Quat::Yaw(180));
  });
}

}  // namespace ui
