#pragma once
// Turns the look input into the camera's pitch and the player's yaw, and keeps the camera at the player's eyes.

#include "engine/base/object.h"
#include "engine/math/vec.h"
#include "engine/scene/component.h"
#include "engine/scene/node.h"
#include "game/core/base/forward.h"

namespace player {

class InputManager;
class PlayerController;

class CameraLook : public engine::Component {
 public:
  float sensitivity = 10;
  float sensitivityMultiplier = 1;
  engine::Ref<InputManager> inputManager;
  engine::Vec2 rot;  // x: the pitch in degrees, below 0 looks up; y: the turn of this frame in degrees/s
  engine::Vec2 additionalRot;  // added by the aim assist
  bool canRotateCamera = false;

  // `pivot` stands at the eyes and turns with the player; this component's node below it only nods.
  void Init(PlayerController& playerController, InputManager& input, core::SettingsProvider& settings,
            engine::Node& pivot);
  // Level, at the player's eyes, looking where he looks.
  void Sync();
  void Subscribe();
  void Unsubscribe();
  void UpdateFrame();
  void LateUpdateFrame();
  void SetPosition(engine::Vec3 position);  // of the pivot

  void OnEnabled() override;

 private:
  void SetRotationValues();
  void OnSensitivityChanged(float value) { sensitivity = value; }

  engine::Ref<PlayerController> _player;
  engine::Ref<engine::Node> _cameraRotationPosition;
  core::SettingsProvider* _settingsProvider = nullptr;
  float _xRotation = 0;
  bool _initialized = false;
};

}  // namespace player
