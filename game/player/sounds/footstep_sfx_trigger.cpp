#include "game/player/sounds/footstep_sfx_trigger.h"

#include "engine/scene/node.h"
#include "game/player/camera/headbob_animator.h"
#include "game/player/sounds/sfx_manager.h"

namespace player {

void FootstepSFXTrigger::Init(SFXManager& sfxManager) {
  _sfxManager = sfxManager;
  HeadbobAnimator& steps = GetNode().Require<HeadbobAnimator>();
  steps.OnWalkStep.Add(this, &FootstepSFXTrigger::PlayWalkSFX);
  steps.OnRunStep.Add(this, &FootstepSFXTrigger::PlayRunSFX);
}
void FootstepSFXTrigger::PlayWalkSFX() {
  if (_sfxManager) _sfxManager->PlayWalkSFX();
}
void FootstepSFXTrigger::PlayRunSFX() {
  if (_sfxManager) _sfxManager->PlayRunSFX();
}

}  // namespace player
