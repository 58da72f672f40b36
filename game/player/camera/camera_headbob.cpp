#include "game/player/camera/camera_headbob.h"

#include "engine/scene/node.h"
#include "game/player/camera/headbob_animator.h"
#include "game/player/movement/collisions.h"
#include "game/player/movement/jumping.h"
#include "game/player/movement/player_state.h"
#include "game/scene/objects/game_objects.h"

namespace player {

void CameraHeadbob::OnCreated() {
  _playerController = scene::GameObjects::GetSceneObject<PlayerController>();
  _headbobAnimator = &GetNode().Require<HeadbobAnimator>();
}
void CameraHeadbob::OnEnabled() { _playJumpHeadbob = _playLandingHeadbob = false; }
void CameraHeadbob::OnStarted() {
  _playerController->jumping->OnJump.Add(this, &CameraHeadbob::PlayJumpHeadbob);
  _playerController->collisions->OnLand.Add(this, &CameraHeadbob::PlayLandingHeadbob);
}

void CameraHeadbob::OnUpdate() {
  int& motion = _headbobAnimator->State;
  if (_playLandingHeadbob) {
    motion = HeadbobAnimator::kLand;
    _playJumpHeadbob = false;
    return;
  }
  if (_playJumpHeadbob) {
    motion = HeadbobAnimator::kJump;
    return;
  }
  const PlayerState& state = *_playerController->playerState;
  if (state.idle || state.inAir || state.climbing || state.sliding || state.platforming) {
    motion = HeadbobAnimator::kStill;
  } else if (state.walking) {
    motion = HeadbobAnimator::kWalk;
  } else if (state.running) {
    motion = HeadbobAnimator::kRun;
  }
}

engine::Routine CameraHeadbob::ClearAfter(float seconds, bool* flag) {
  co_yield engine::Wait::Seconds(seconds);
  *flag = false;
}

void CameraHeadbob::PlayJumpHeadbob() {
  if (!IsActive()) return;
  StopCoroutine(_jumpTimer);
  _playJumpHeadbob = true;
  _jumpTimer = StartCoroutine(ClearAfter(_headbobAnimator->JumpLength(), &_playJumpHeadbob));
}
void CameraHeadbob::PlayLandingHeadbob() {
  if (!IsActive()) return;
  StopCoroutine(_landTimer);
  _playLandingHeadbob = true;
  _landTimer = StartCoroutine(ClearAfter(_headbobAnimator->LandLength(), &_playLandingHeadbob));
}

}  // namespace player
