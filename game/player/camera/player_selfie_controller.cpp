/*
 * Switches the player between the head camera and the phone camera as the player machine enters
 * its normal and selfie walking states, and turns and zooms the phone on events. Two flags, selfie
 * mode and front camera mode, together decide whether the movement input is inverted, so a change
 * of either goes on to ApplyInversion. No event reaches it before AddListeners.
 */
#include "game/player/camera/player_selfie_controller.h"

#include "engine/engine.h"
#include "engine/render/cameras/virtual_camera.h"
#include "game/player/camera/camera_ray_cast.h"
#include "game/player/camera/player_walking_camera.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/player_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/player_machine.h"

namespace player {

using Self = PlayerSelfieController;

PlayerSelfieController::PlayerSelfieController(PlayerWalkingCamera& playerWalkingCamera,
                                               PlayerHandler& playerHandler,
                                               state::PlayerMachine& playerMachine,
                                               state::EventMachine& eventMachine, RigUniversal& selfieRig)
    : _playerWalkingCamera(playerWalkingCamera),
      _playerHandler(playerHandler),
      _selfieRig(selfieRig),
      _playerMachine(playerMachine),
      _eventMachine(eventMachine) {
  playerWalkingCamera.phoneCamera->fieldOfView = DefaultFov;
}

void PlayerSelfieController::AddListeners() {
  _listening.Add(_playerMachine.WalkingNormalState.OnEnterStateEvent, this, &Self::OnEnterWalkingMode);
  _listening.Add(_playerMachine.WalkingSelfieState.OnEnterStateEvent, this, &Self::OnEnterSelfieMode);
  _listening.Add(_eventMachine.OnSelfieCameraToggle, this, &Self::OnSelfieCameraToggle);
  _listening.Add(_eventMachine.OnSelfieCameraZoomChanged, this, &Self::OnSelfieCameraZoomChanged);
}

void PlayerSelfieController::RemoveListeners() {
  // The tween writes to the phone camera through a bare pointer, so it ends together with the
  // subscriptions.
  _zoomAnimation.Stop();
  _listening.Clear();
}

// Only after a selfie: when he comes from a seat or a scene, his figure is theirs to put away.
void PlayerSelfieController::OnEnterWalkingMode() {
  if (!_isSelfieMode) return;
  SetSelfieMode(false);
  _playerWalkingCamera.cameraRayCast->Activate();
  _playerHandler.UnRigActor();
}

void PlayerSelfieController::OnEnterSelfieMode() {
  SetSelfieMode(true);
  _playerWalkingCamera.cameraRayCast->Deactivate();
  _playerHandler.RigActor(_selfieRig);
}

void PlayerSelfieController::SetSelfieMode(bool selfie) {
  _isSelfieMode = selfie;
  _playerWalkingCamera.headCamera->GetNode().SetActive(!selfie);  // with his hands
  _playerWalkingCamera.phoneCamera->GetNode().SetActive(selfie);
  ApplyInversion();
}

// Forward is into the picture.
void PlayerSelfieController::ApplyInversion() {
  // In selfie mode the input is inverted until the first toggle (true && !false) and straight
  // after it (true && !true). Outside selfie mode it is straight whatever the toggle says.
  _playerHandler.GetPlayerInputManager()->SetMovementInversion(_isSelfieMode && !_isFrontCameraMode);
}

void PlayerSelfieController::OnSelfieCameraToggle() {
  _isFrontCameraMode = !_isFrontCameraMode;
  ApplyInversion();
  engine::Node& phone = _playerWalkingCamera.phoneCamera->GetNode();
  // Half a turn on top of the present rotation, so a second toggle brings the phone back. Leaving
  // selfie mode resets neither flag nor rotation, and the next selfie begins the way the last one
  // ended.
  phone.SetLocalRotation(phone.LocalRotation() * engine::Quat::Yaw(180));
}

void PlayerSelfieController::OnSelfieCameraZoomChanged(float zoom) {
  _zoomAnimation.Stop();
  engine::VirtualCamera* camera = _playerWalkingCamera.phoneCamera.Get();
  // Starts from the present angle, so a new zoom in the middle of the last one does not jump. Zoom
  // 0 leads to 105 degrees, 0.5 to 105 - 40 = 65 and 1 to 25.
  _zoomAnimation =
      engine::TheTweens().Float(camera, camera->fieldOfView, DefaultFov + zoom * ExtraFov,
                                [camera](float fov) { camera->fieldOfView = fov; }, {.duration = ZoomSpeed});
}

}  // namespace player
