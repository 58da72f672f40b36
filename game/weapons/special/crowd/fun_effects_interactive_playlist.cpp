#include "game/weapons/special/crowd/fun_effects_interactive_playlist.h"

#include <utility>

#include "engine/audio/audio.h"
#include "engine/base/rng.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/core/catalogues/catalogues.h"

namespace weapons {
namespace {

engine::Wait WaitBetween(engine::Vec2 seconds) {
  return engine::Wait::Seconds(engine::TheRandom().Range(seconds.x, seconds.y));
}

}  // namespace

FunEffectsInteractivePlaylist::FunEffectsInteractivePlaylist(const core::SoundsCatalog* playlist,
                                                             engine::AudioSource& player)
    : _playlist(playlist), _player(player) {}

void FunEffectsInteractivePlaylist::Play() {
  if (!_playlist || !_playlist->HasSounds()) return;
  StopCoroutine(_playing);
  _playing = StartCoroutine(PlaySounds());
}

void FunEffectsInteractivePlaylist::Stop() {
  if (_player) _player->SetEnabled(false);
  ++_index;
  StopCoroutine(std::exchange(_playing, {}));
}

void FunEffectsInteractivePlaylist::RandomizeStartIndex() {
  _index = engine::TheRandom().Range(0, _playlist ? int(_playlist->sounds.size()) : 0);
}

engine::Routine FunEffectsInteractivePlaylist::PlaySounds() {
  _player->SetEnabled(true);
  co_yield WaitBetween(RandomStartDelay);
  for (;; ++_index) {
    _index %= int(_playlist->sounds.size());
    co_yield WaitBetween(RandomWaitTime);
    const core::SoundInfo& sound = *_playlist->sounds[size_t(_index)];
    _player->PlayOneShot(engine::TheContent().Find<engine::AudioClip>(sound.audioClip.key));
    co_yield engine::Wait::Seconds(sound.length);
  }
}

}  // namespace weapons
