/*
 * Plays the sounds of a catalogue one after another, round and round, while the component is
 * enabled. The first enabling loads the catalogue, and OnLoaded then starts the playback; later
 * ones play at once. The content handle is kept until destruction, and _index lives through
 * pauses.
 */
#include "game/world/interactables/interactive_playlist.h"

#include <utility>

#include "engine/audio/audio.h"
#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/core/catalogues/catalogues.h"

namespace world {

InteractivePlaylist::InteractivePlaylist(engine::ContentReference<core::SoundsCatalog> playlist,
                                         engine::AudioSource& player)
    : playlist(std::move(playlist)), player(player) {}

void InteractivePlaylist::OnEnabled() { _catalog ? Play() : Load(); }

void InteractivePlaylist::OnDisabled() {
  // Moves on, so that the next enabling starts with another track where there are several.
  ++_index;
  StopCoroutine(std::exchange(_playback, {}));
}

void InteractivePlaylist::OnDestroyed() {
  if (_catalogHandle.IsValid()) engine::TheContent().Release(_catalogHandle);
  _catalog = nullptr;
}

void InteractivePlaylist::Load() {
  // A valid handle means that loading was already asked for. It is kept after a failure too, so a
  // failed load is not tried again.
  if (_catalogHandle.IsValid() || !playlist.IsValid()) return;
  _catalogHandle = engine::TheContent().Load(playlist);
  _catalogHandle.OnCompleted([self = engine::Ref(*this)] {
    if (self && self->_catalogHandle.IsValid()) self->OnLoaded();
  });
}

void InteractivePlaylist::OnLoaded() {
  if (_catalogHandle.IsFailed()) {
    engine::log::Warning("[InteractivePlaylist] sounds catalog failed to load: {0}",
                         engine::MessageOf(_catalogHandle.Error()));
    return;
  }
  _catalog = _catalogHandle.Result();
  if (std::exchange(_randomizeOnLoad, false)) RandomizeStartIndex();
  // It may have been switched off while loading; then OnEnabled starts the playback later.
  if (IsActive()) Play();
}

void InteractivePlaylist::RandomizeStartIndex() {
  // Before the catalogue is there its size is unknown, so the wish is kept for OnLoaded.
  _randomizeOnLoad = !_catalog;
  if (_catalog) _index = engine::TheRandom().Range(0, int(_catalog->sounds.size()));
}

void InteractivePlaylist::Play() {
  // An empty catalogue must not reach PlayTracks, which divides by the number of sounds.
  if (!_catalog->HasSounds()) return;
  StopCoroutine(_playback);
  _playback = StartCoroutine(PlayTracks());
}

// It waits a frame first: it may be switched on before its source is.
engine::Routine InteractivePlaylist::PlayTracks() {
  co_yield engine::Wait::Frame();
  for (;; ++_index) {
    // With 5 sounds, index 5 becomes 0. This also covers the step added in OnDisabled.
    _index %= int(_catalog->sounds.size());
    const core::SoundInfo& track = *_catalog->sounds[size_t(_index)];
    player->clip = engine::TheContent().Find<engine::AudioClip>(track.audioClip.key);
    player->Play();
    co_yield engine::Wait::Seconds(track.length);
  }
}

}  // namespace world
