#pragma once

#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace engine {
class AudioSource;
}

namespace weapons {

// The noises of somebody who farts or vomits, one after the other with pauses, while it is enabled.
class FunEffectsInteractivePlaylist : public engine::Component {
 public:
  static constexpr engine::Vec2 RandomStartDelay{0.2f, 1}, RandomWaitTime{0.5f, 1};  // seconds, from and to

  FunEffectsInteractivePlaylist(const core::SoundsCatalog* playlist, engine::AudioSource& player);

  void Play();
  void Stop();
  void RandomizeStartIndex();

  void OnEnabled() override { Play(); }
  void OnDisabled() override { Stop(); }

 private:
  engine::Routine PlaySounds();

  const core::SoundsCatalog* _playlist;
  engine::Ref<engine::AudioSource> _player;
  engine::RoutineHandle _playing;
  int _index = 0;
};

}  // namespace weapons
