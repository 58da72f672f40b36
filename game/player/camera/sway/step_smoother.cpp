#include "game/player/camera/sway/step_smoother.h"

#include "engine/anim/smooth.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/player/camera/set_camera_reference_position.h"
#include "game/player/movement/collisions.h"
#include "game/player/movement/jumping.h"
#include "game/player/movement/player_state.h"
#include "game/scene/objects/game_objects.h"

namespace player {

constexpr float kMost = 0.25f;  // metres that the view may be off
constexpr float kLeap = 0.5f;   // metres in a frame: he has been put somewhere else
constexpr float kHop = 0.1f;    // seconds in the air that still count as steps

void StepSmoother::OnCreated() { _playerController = scene::GameObjects::GetSceneObject<PlayerController>(); }

void StepSmoother::OnLateUpdate() {
  float time = engine::TheClock().DeltaTime();
  if (time <= 0) return;
  float height = _playerController->cameraReference->cameraReference->Position().y;
  float rise = height - _lastHeight;
  _lastHeight = height;
  bool isFlying =
      _playerController->jumping->IsJumping() || _playerController->collisions->FallingTime() > kHop;
  if (std::fabs(rise) > kLeap) {
    _offset = _speed = 0;
  } else if (!isFlying && !_playerController->playerState->platforming) {
    _offset -= rise;
  }
  _offset = engine::Clamp(engine::SmoothDamp(_offset, 0, _speed, seconds, time), -kMost, kMost);
  GetNode().SetLocalPosition({0, _offset, 0});
}

}  // namespace player
