#pragma once

#include "engine/scene/component.h"

namespace player {

class SFXManager;

// Makes the steps of the head-bob beside it heard.
class FootstepSFXTrigger : public engine::Component {
 public:
  void Init(SFXManager& sfxManager);
  void PlayWalkSFX();
  void PlayRunSFX();

 private:
  engine::Ref<SFXManager> _sfxManager;
};

}  // namespace player
