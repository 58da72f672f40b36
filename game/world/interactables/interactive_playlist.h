#pragma once

#include "engine/content/content.h"
#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace engine {
class AudioSource;
}

namespace world {

// Plays the tracks of a catalogue one after the other for as long as it is switched on: a radio, a dance floor.
// Switched on again, it goes on with the next track.
class InteractivePlaylist : public engine::Component {
 public:
  InteractivePlaylist(engine::ContentReference<core::SoundsCatalog> playlist, engine::AudioSource& player);

  engine::ContentReference<core::SoundsCatalog> playlist;  // loaded when it is first switched on
  engine::Ref<engine::AudioSource> player;

  void RandomizeStartIndex();

  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  void Load();
  void OnLoaded();
  void Play();
  engine::Routine PlayTracks();

  engine::ContentHandle<core::SoundsCatalog> _catalogHandle;
  const core::SoundsCatalog* _catalog = nullptr;
  engine::RoutineHandle _playback;
  int _index = 0;
  bool _randomizeOnLoad = false;
};

}  // namespace world
