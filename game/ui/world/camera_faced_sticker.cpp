#include "game/ui/world/camera_faced_sticker.h"

#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"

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
  auto* game = scene::GamePlayHandler::Instance;
  engine::Node* camera = game && game->PlayerHandler ? game->PlayerHandler->GetCameraTransform() : nullptr;
  if (!camera || (!_target && !keepPosition)) return;
  Vec3 place = keepPosition ? GetNode().Position() : _target->Position() + _target->Up() * offset;
  Vec3 facing = camera->Position() - place;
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
