/*
 * Plays the sounds through one audio source, using the asset given at construction. Init comes
 * before Subscribe, which reads the controller and the health manager. The step methods are called
 * from outside as well, by FootstepSFXTrigger.
 */
#pragma once
// The sounds of the player's own body.

#include <vector>

#include "engine/audio/audio.h"
#include "engine/base/object.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"

namespace player {

class HealthManager;
class PlayerController;

// The source is tested before each sound, so an empty reference means silence.
struct FpsSfxBindings {
  engine::Ref<engine::AudioSource> audioSource;
};

class SFXManager : public engine::Tracked {
 public:
  SFXManager(FpsSfxBindings bindings, FpsSfxManagerData* data);
  void Init(PlayerController* playerController);
  void Subscribe();
  void Unsubscribe();

  void PlayJumpSFX();
  void PlayWalkSFX();
  void PlayRunSFX();
  void PlaySlideSFX();
  void PlayCrouchSFX(bool down);
  void PlayLandSFX(float fallHeight);  // metres; small steps are silent
  void PlayDamagedSFX();
  void PlayDeathSFX();
  void PlayRandom(const std::vector<core::SoundReference>& clips);

 private:
  void Play(const engine::AudioClip* clip);
  void PlayStep(const std::vector<core::SoundReference>& onStone);
  const engine::AudioClip* StepOnThisGround() const;  // null on what sounds like stone

  FpsSfxBindings _bindings;
  // Borrowed, not owned: it is read again for each sound and so must outlive the manager.
  FpsSfxManagerData* _data;
  engine::Ref<PlayerController> _playerController;
  engine::Ref<HealthManager> _healthManager;
  core::Subscriptions _listening;
};

}  // namespace player
