#pragma once
// The blue before the diver's eyes, and the murmur in his ears.

#include "engine/scene/component.h"

namespace engine {
class AudioSource;
}

namespace player {

class PlayerSwimming;

class PlayerUnderwaterView : public engine::Component {
 public:
  float fadeTime = 0.15f;  // seconds

  void Init(PlayerSwimming& playerSwimming);

  void OnLateUpdate() override;
  void OnDisabled() override { SetFade(0); }

 private:
  void SetFade(float fade);

  engine::Ref<PlayerSwimming> _playerSwimming;
  engine::Ref<engine::AudioSource> _murmur;
  float _fade = 0;
};

}  // namespace player
