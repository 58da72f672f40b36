/*
 * Each update picks one motion and writes it to the HeadbobAnimator on the same node, which plays
 * it; the late update then adds a slow sway while the player floats. Jumps and landings arrive as
 * events that raise a flag, and a timer lowers it after the length that the animator gives. These
 * flags outrank the motion read from the player's state.
 */
#include "game/player/camera/sway/camera_headbob.h"

#include "engine/anim/smooth.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/player/camera/sway/headbob_animator.h"
#include "game/player/movement/collisions.h"
#include "game/player/movement/jumping.h"
#include "game/player/movement/player_state.h"
#include "game/player/swimming/player_swimming.h"
#include "game/scene/objects/game_objects.h"

namespace player {

void CameraHeadbob::OnCreated() {
  _playerController = scene::GameObjects::GetSceneObject<PlayerController>();
  _headbobAnimator = &GetNode().Require<HeadbobAnimator>();
}
// A jump or landing from before the component was switched off must not go on afterwards.
void CameraHeadbob::OnEnabled() { _playJumpHeadbob = _playLandingHeadbob = false; }
void CameraHeadbob::OnStarted() {
  // May stay empty; IsSwimming then answers false.
  _playerSwimming = _playerController->GetNode().GetComponent<PlayerSwimming>();
  _playerController->jumping->OnJump.Add(this, &CameraHeadbob::PlayJumpHeadbob);
  _playerController->collisions->OnLand.Add(this, &CameraHeadbob::PlayLandingHeadbob);
}

void CameraHeadbob::OnUpdate() {
  int& motion = _headbobAnimator->State;
  if (_playLandingHeadbob) {
    motion = HeadbobAnimator::kLand;
    // Landing ends the jump. Were this flag still up when the landing is over, the animator would
    // see a change to kJump and nod once more.
    _playJumpHeadbob = false;
    return;
  }
  if (_playJumpHeadbob) {
    motion = HeadbobAnimator::kJump;
    return;
  }
  // The order decides: swimming comes first, then the states that hold the head still, so walking
  // in the air counts as still. If none of them applies, the motion of the last frame stays.
  const PlayerState& state = *_playerController->playerState;
  if (IsSwimming()) {
    motion = _playerSwimming->HasMoveInput() ? HeadbobAnimator::kWalk : HeadbobAnimator::kSwimIdle;
  } else if (state.idle || state.inAir || state.climbing || state.sliding || state.platforming) {
    motion = HeadbobAnimator::kStill;
  } else if (state.walking) {
    motion = HeadbobAnimator::kWalk;
  } else if (state.running) {
    motion = HeadbobAnimator::kRun;
  }
}

bool CameraHeadbob::IsSwimming() const { return _playerSwimming && _playerSwimming->IsSwimming(); }

// On top of the pose that the animator has set in this frame.
void CameraHeadbob::OnLateUpdate() {
  const SwimIdleSwaySettings& sway = swimIdleSway;
  bool isFloating = IsSwimming() && !_playerSwimming->HasMoveInput();
  if (float delta = engine::TheClock().DeltaTime(); delta > 0)
    _swayWeight =
        engine::SmoothDamp(_swayWeight, isFloating ? 1.0f : 0.0f, _swayVelocity, sway.blendTime, delta);
  // So small a sway cannot be seen, and the animator's pose is left as it is.
  if (_swayWeight < 0.001f) return;

  // One clock drives three waves. The factors 0.8 and 0.6 and the shift of 1 keep rise, pitch and
  // roll out of step, so the rocking does not look like a short loop.
  float phase = engine::TheClock().Time() * sway.speed;
  float rise = std::sin(phase) * sway.height * _swayWeight;
  float pitch = std::sin(phase * 0.8f + 1) * sway.pitch * _swayWeight;
  float roll = std::sin(phase * 0.6f) * sway.roll * _swayWeight;
  engine::Node& head = GetNode();
  head.SetLocalPose(head.LocalPosition() + engine::Vec3::Up() * rise,
                    head.LocalRotation() * engine::Quat::FromEuler(pitch, 0, roll));
}

engine::Routine CameraHeadbob::ClearAfter(float seconds, bool* flag) {
  co_yield engine::Wait::Seconds(seconds);
  *flag = false;
}

void CameraHeadbob::PlayJumpHeadbob() {
  if (!IsActive()) return;
  // The timer of an earlier jump would otherwise lower the flag in the middle of the new one.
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
