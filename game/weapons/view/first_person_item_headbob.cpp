/*
 * Drives the "State" integer of a MotionPlayer, which chooses between rest, jump and land. The
 * jump and land events of the player each start a countdown as long as the motion of that name;
 * the update picks the state from the countdowns and then shortens them. The events are listened
 * to only while the component is enabled, and their handlers use the MotionPlayer that OnCreated
 * has looked up.
 */
#include "game/weapons/view/first_person_item_headbob.h"

#include "engine/anim/motion_player.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/player/movement/collisions.h"
#include "game/player/movement/jumping.h"
#include "game/player/movement/player_state.h"

namespace weapons {
namespace {
constexpr const char* kState = "State";
constexpr int kRest = 0, kJump = 4, kLand = 5;
}  // namespace

FirstPersonItemHeadbob::FirstPersonItemHeadbob(player::PlayerController& playerController)
    : _playerController(playerController) {}

void FirstPersonItemHeadbob::OnCreated() { _anim = &GetNode().Require<engine::MotionPlayer>(); }

void FirstPersonItemHeadbob::OnEnabled() {
  _playerController->jumping->OnJump.Add(this, &FirstPersonItemHeadbob::OnJump);
  _playerController->collisions->OnLand.Add(this, &FirstPersonItemHeadbob::OnLand);
}
void FirstPersonItemHeadbob::OnDisabled() {
  // A bob cut short by disabling would otherwise play out its remaining seconds after the next
  // enabling.
  _jumpLeft = _landLeft = 0;
  if (!_playerController) return;
  _playerController->jumping->OnJump.Remove(this, &FirstPersonItemHeadbob::OnJump);
  _playerController->collisions->OnLand.Remove(this, &FirstPersonItemHeadbob::OnLand);
}

void FirstPersonItemHeadbob::OnJump() {
  if (!aiming) _jumpLeft = _anim->LengthOf("Jump");
}
void FirstPersonItemHeadbob::OnLand() {
  if (!aiming) _landLeft = _anim->LengthOf("Land");
}

bool FirstPersonItemHeadbob::IsMovingOnGround() const {
  const player::PlayerState& state = *_playerController->playerState;
  return !state.idle && !state.inAir && !state.climbing && !state.sliding && !state.platforming;
}

void FirstPersonItemHeadbob::OnUpdate() {
  // A landing outranks a jump whose countdown is still running, as after a short hop.
  int state = _landLeft > 0 ? kLand : _jumpLeft > 0 ? kJump : kRest;
  // While he moves on the ground without a bob, "State" is left at the value it holds; aiming
  // forces rest even in the middle of a bob.
  bool keepsState = !aiming && state == kRest && playMovementAnimations && IsMovingOnGround();
  if (!keepsState) _anim->SetInteger(kState, aiming ? kRest : state);
  float seconds = engine::TheClock().DeltaTime();
  // Shortened only after the state was chosen, so even a bob shorter than one frame is set for one
  // update.
  _jumpLeft = std::max(0.0f, _jumpLeft - seconds);
  _landLeft = std::max(0.0f, _landLeft - seconds);
}

}  // namespace weapons
