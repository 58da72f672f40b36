#include "game/ui/world/camera_faced_sticker.h"

#include "engine/render/cameras/camera.h"

namespace ui {

using engine::Vec3;

void CameraFacedSticker::Initialize(engine::Node* target, float targetOffset) {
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
  if (facing.SqrLength() < 1e-6f) return;
  GetNode().SetPose(place, engine::Quat::LookRotation(facing));
  if (shrinksWithin > 0)
    GetNode().SetLocalScale(Vec3::One() * std::min(facing.Length() / shrinksWithin, 1.0f));
}

engine::make::Element FacingSheet(std::string name, float width, float height, float metresPerUnit) {
  return engine::make::Sheet(std::move(name), width, height, metresPerUnit).Do([](engine::Node& node) {
    node.SetLocalRotation(engine::Quat::Yaw(180));
  });
}

}  // namespace ui
