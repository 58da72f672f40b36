/*
 * Declares a component whose parts are public references that it never fills itself. Init and
 * InitSelfie hand those parts what they need, AddListeners and RemoveListeners mark the time in
 * which they react to events, and the two update methods drive them in each frame.
 */
#pragma once
// The walking player's eyes: the root of his camera rig, through which others reach its parts.

#include "engine/render/cameras/virtual_camera.h"
#include "game/core/base/forward.h"
#include "game/scene/objects/updatable.h"

namespace engine {
class Camera;
}
namespace weapons {
class FirstPersonItemHeadbob;
class ItemManager;
}  // namespace weapons

namespace state {
class EventMachine;
}

namespace player {

// Declarations are enough for the references and pointers below, and they keep the parts' headers
// out of the files that include this one.
class AimAssist;
class CameraLook;
class CameraRayCast;
class FieldOfView;
class FootstepSFXTrigger;
class Grabber;
class InputManager;
class PlayerController;
class PlayerHandler;
class PlayerSelfieController;
class PlayerSwimArms;
class PlayerUnderwaterView;
class RigUniversal;
class SFXManager;
class UIManager;

class PlayerWalkingCamera : public engine::Component, public scene::IUpdatable, public scene::ILateUpdatable {
 public:
  // Must be set before the wiring: Init dereferences headCamera, InitSelfie phoneCamera and
  // selfieRig.
  engine::Ref<engine::VirtualCamera> headCamera, phoneCamera;
  engine::Ref<RigUniversal> selfieRig;
  // The leading :: is needed because the accessor below has the same name as the class and hides
  // it inside this class. The same goes for CameraRayCast and Grabber.
  engine::Ref<::player::CameraLook> cameraLook;
  engine::Ref<::player::CameraRayCast> cameraRayCast;
  engine::Ref<FieldOfView> cameraFieldOfView;
  engine::Ref<AimAssist> cameraAimAssist;
  engine::Ref<FootstepSFXTrigger> footstepSfxTrigger;
  engine::Ref<PlayerSwimArms> swimArms;
  engine::Ref<PlayerUnderwaterView> underwaterView;
  engine::Ref<weapons::FirstPersonItemHeadbob> firstPersonItemHeadbob;
  engine::Ref<weapons::ItemManager> itemManager;
  engine::Ref<::player::Grabber> grabber;

  ::player::CameraLook* CameraLook() const { return cameraLook.Get(); }
  ::player::CameraRayCast* CameraRayCast() const { return cameraRayCast.Get(); }
  FieldOfView* CameraFieldOfView() const { return cameraFieldOfView.Get(); }
  AimAssist* CameraAimAssist() const { return cameraAimAssist.Get(); }
  engine::VirtualCamera* HeadCamera() const { return headCamera.Get(); }
  engine::VirtualCamera* PhoneCamera() const { return phoneCamera.Get(); }
  weapons::ItemManager* ItemManager() const { return itemManager.Get(); }
  ::player::Grabber* Grabber() const { return grabber.Get(); }

  PlayerWalkingCamera();
  ~PlayerWalkingCamera() override;
  // After PlayerController::Init.
  void Init(PlayerController& playerController, state::PlayerMachine& playerMachine,
            InputManager& inputManager, engine::Camera& camera, UIManager& uiManager, SFXManager& sfxManager,
            core::SettingsProvider& settingsProvider);
  // Comes before AddListeners, which relies on the controller made here.
  void InitSelfie(PlayerHandler& playerHandler, state::PlayerMachine& playerMachine,
                  state::EventMachine& eventMachine);
  void AddListeners();
  void RemoveListeners();
  void UpdateFrame() override;
  void LateUpdateFrame() override;

 private:
  // Empty until InitSelfie. This object owns it, and the controller in turn keeps a reference back
  // to this object.
  std::unique_ptr<PlayerSelfieController> _playerSelfieController;
};

}  // namespace player
