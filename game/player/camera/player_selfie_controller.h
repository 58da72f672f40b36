#pragma once
// Changes between the player's own eyes and the phone that he holds out in front of him.

#include "engine/anim/tween.h"
#include "engine/base/object.h"
#include "game/core/screens/subscriptions.h"

namespace state {
class EventMachine;
class PlayerMachine;
}  // namespace state

namespace player {

class PlayerHandler;
class PlayerWalkingCamera;
class RigUniversal;

class PlayerSelfieController : public engine::Tracked {
 public:
  static constexpr float DefaultFov = 105, ExtraFov = -80;  // degrees: without zoom, and what all of it adds
  static constexpr float ZoomSpeed = 0.3f;                  // seconds

  PlayerSelfieController(PlayerWalkingCamera& playerWalkingCamera, PlayerHandler& playerHandler,
                         state::PlayerMachine& playerMachine, state::EventMachine& eventMachine,
                         RigUniversal& selfieRig);
  void AddListeners();
  void RemoveListeners();

 private:
  void OnEnterWalkingMode();
  void OnEnterSelfieMode();
  void OnSelfieCameraToggle();
  void OnSelfieCameraZoomChanged(float zoom);
  void SetSelfieMode(bool selfie);
  void ApplyInversion();

  PlayerWalkingCamera& _playerWalkingCamera;
  PlayerHandler& _playerHandler;
  RigUniversal& _selfieRig;
  state::PlayerMachine& _playerMachine;
  state::EventMachine& _eventMachine;
  engine::Tween _zoomAnimation;
  bool _isSelfieMode = false;
  bool _isFrontCameraMode = false;  // it looks away from him
  core::Subscriptions _listening;
};

}  // namespace player
