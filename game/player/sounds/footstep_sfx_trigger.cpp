/*
 * Passes the walk and run steps of the head-bob on to the sound manager, and drops them while the
 * player swims. Init has to run first: it stores both partners and subscribes to the animator on
 * the same node.
 */
#include "game/player/sounds/footstep_sfx_trigger.h"

#include "engine/scene/node.h"
#include "game/player/camera/sway/headbob_animator.h"
#include "game/player/sounds/sfx_manager.h"
#include "game/player/swimming/player_swimming.h"

namespace player {

void FootstepSFXTrigger::Init(SFXManager& sfxManager, PlayerSwimming& playerSwimming) {
  _playerSwimming = playerSwimming;
  _sfxManager = sfxManager;
  HeadbobAnimator& steps = GetNode().Require<HeadbobAnimator>();
  steps.OnWalkStep.Add(this, &FootstepSFXTrigger::PlayWalkSFX);
  steps.OnRunStep.Add(this, &FootstepSFXTrigger::PlayRunSFX);
}
bool FootstepSFXTrigger::IsHeard() const {
  // Without a swimming part the steps are still heard; without a sound manager none are.
  return _sfxManager && !(_playerSwimming && _playerSwimming->IsSwimming());
}
void FootstepSFXTrigger::PlayWalkSFX() {
  if (IsHeard()) _sfxManager->PlayWalkSFX();
}
void FootstepSFXTrigger::PlayRunSFX() {
  if (IsHeard()) _sfxManager->PlayRunSFX();
}

}  // namespace player
