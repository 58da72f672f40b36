#include "game/player/camera/camera_look.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/core/settings/settings_provider.h"
#include "game/player/camera/set_camera_reference_position.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/movement/platform_movement.h"
#include "game/player/movement/player_controller.h"

namespace player {

using engine::Node;
using engine::Quat;
using engine::Vec3;

namespace {
// Upright, looking where this one looks.
Quat YawOf(const Node& node) { return Quat::Yaw(node.Rotation().Euler().y); }
}  // namespace

void CameraLook::Init(PlayerController& playerController, InputManager& input,
                      core::SettingsProvider& settings, Node& pivot) {
  _settingsProvider = &settings;
  _cameraRotationPosition = pivot;
  _player = playerController;
  inputManager = input;
  playerController.GetNode().SetRotation(YawOf(*GetNode().Parent()));
  sensitivityMultiplier = 1;
  canRotateCamera = _initialized = true;
  Sync();
}

void CameraLook::OnEnabled() {
  if (_initialized) Sync();
}

void CameraLook::Sync() {
  sensitivity = _settingsProvider->GetSensitivity();
  _xRotation = rot.x = 0;
  GetNode().SetLocalRotation({});
  const Node& eyes = *_player->cameraReference->cameraReference;
  _cameraRotationPosition->SetPose(eyes.Position(), YawOf(_player->GetNode()));
}

void CameraLook::Subscribe() {
  _settingsProvider->OnSensitivityChanged.Add(this, &CameraLook::OnSensitivityChanged);
}
void CameraLook::Unsubscribe() {
  _settingsProvider->OnSensitivityChanged.Remove(this, &CameraLook::OnSensitivityChanged);
}

void CameraLook::UpdateFrame() { SetRotationValues(); }

void CameraLook::SetRotationValues() {
  if (!canRotateCamera) return;
  float strength = sensitivity * sensitivityMultiplier;
  engine::Vec2 input = inputManager->CameraInput;
  rot.x = engine::Clamp(additionalRot.x + rot.x - engine::TheClock().DeltaTime() * input.x * strength, -90.0f,
                        90.0f);
  rot.y = additionalRot.y + input.y * strength;
  _xRotation = rot.x;
}

void CameraLook::LateUpdateFrame() {
  Node& player = _player->GetNode();
  float turn = _player->platformMovement->YawDelta;
  if (canRotateCamera) {
    GetNode().SetLocalRotation(Quat::AngleAxis(_xRotation, Vec3::Right()));
    turn += rot.y * engine::TheClock().DeltaTime();
  }
  if (turn != 0) {
    player.SetRotation(Quat::Yaw(turn) * player.Rotation());
    _cameraRotationPosition->SetRotation(Quat::Yaw(turn) * _cameraRotationPosition->Rotation());
  }
  SetPosition(_player->cameraReference->cameraReference->Position());
}

void CameraLook::SetPosition(Vec3 position) { _cameraRotationPosition->SetPosition(position); }

}  // namespace player
