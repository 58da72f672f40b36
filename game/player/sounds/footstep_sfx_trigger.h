#pragma once

#include "engine/scene/component.h"

namespace player {

class PlayerSwimming;
class SFXManager;

// Makes the steps of the head-bob beside it heard, unless he swims.
class FootstepSFXTrigger : public engine::Component {
 public:
  void Init(SFXManager& sfxManager, PlayerSwimming& playerSwimming);
  void PlayWalkSFX();
  void PlayRunSFX();

 private:
  bool IsHeard() const;

  engine::Ref<SFXManager> _sfxManager;
  engine::Ref<PlayerSwimming> _playerSwimming;
};

}  // namespace player
